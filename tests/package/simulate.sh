#!/bin/sh
# Runs both programmes of each sample machine: the clean one has to end without a fault, the other one with a crash. Then
# machines on which nothing could be found must not be called clean.
# usage: simulate.sh path/to/simulate folder-of-machines
set -u
failures=0

# check machine programme expected-exit-code words-to-be-found
check() {
    found=$("$simulate" --save job.sim "$machines/$1/$1.xml" "$machines/$1/$2.txt")
    result=$?
    if [ "$result" -ne "$3" ] || ! echo "$found" | grep -q "$4"; then
        echo "$1/$2: ended with $result, and said:"
        echo "$found"
        failures=1
    fi

    [ "$2" = crash ] || return 0
    if again=$("$simulate" "$machines/$1/$1.xml" job.sim) || [ "$again" != "$found" ]; then
        echo "$1/$2: after it was saved, it said:"
        echo "$again"
        failures=1
    fi

    # The report tells of as many faults.
    faults=$(echo "$found" | grep -o 'Faults: .*')
    reported=$("$simulate" --report report.xml "$machines/$1/$1.xml" "$machines/$1/$2.txt")
    result=$?
    if [ "$result" -ne "$3" ] || ! echo "$reported" | grep -q "report.xml. $faults\$"; then
        echo "$1/$2: the report ended with $result instead of $faults, and said:"
        echo "$reported"
        failures=1
    fi
}

simulate=$1
machines=$2
for machine in mill3 trunnion5 gantry5 millturn wireedm; do
    check "$machine" clean 0 'run to its end. Faults: 0'
done

# check_presentation machine [sed-script]: a program that needs none of these files finds the same in the crash after that
# change, and leaves the same of the stock
check_presentation() {
    sed "${2-}" "$machines/$1/crash.txt" >shown.txt
    found=$("$simulate" --presentation presentation --part here.stl "$machines/$1/$1.xml" shown.txt)
    faults=$(echo "$found" | grep -o 'Faults: [0-9]*')
    shown=$(TMPDIR=$PWD/temporary ./presentation --check there.stl)
    result=$?
    if [ "$result" -ne 1 ] || ! echo "$shown" | grep -q "run to its end. $faults\$" || ! cmp here.stl there.stl; then
        echo "$1: the presentation ended with $result instead of $faults, and said:"
        echo "$shown"
        failures=1
    fi
    [ -z "$(find temporary -name 'presentation*')" ] || { echo "$1: the presentation has left files"; failures=1; }
}

check mill3 crash 1 'move 7, .*tool Flute Part hits vice'
check trunnion5 crash 1 'move 9, .*tool Holder Part hits chuck'
check gantry5 crash 1 'move 9, .*tool Holder Part hits floor_table'
check millturn crash 1 'move 8, .*tool Flute Part hits main_chuck'
check wireedm crash 1 'move 12, .*upper_guide hits clamps'

mkdir -p temporary
check_presentation trunnion5 's/ -80 / -400 /' # where X can't go, in three moves
check_presentation millturn

# This one has scripts, without which its hood would hit the work. Their interpreter keeps some memory for good.
echo 'leak:libpython2.7' >interpreter.suppressions
export LSAN_OPTIONS="suppressions=$PWD/interpreter.suppressions:print_suppressions=0"
if "$simulate" "$machines/hood3/hood3.xml" "$machines/hood3/clean.txt" 2>&1 | grep 'need Python 2.7'; then
    echo "hood3: skipped"
else
    check hood3 clean 0 'run to its end. Faults: 0'
    check hood3 crash 1 'move 6, .*tool Flute Part hits clamps'
    check_presentation hood3 # which has what they did, and doesn't run them again
fi

# check_changed expected-exit-code words-to-be-found sed-script: runs the mill after that change
check_changed() {
    sed "$3" "$machines/mill3/mill3.xml" >changed/mill3.xml
    found=$("$simulate" changed/mill3.xml "$machines/mill3/clean.txt" 2>&1)
    result=$?
    if [ "$result" -ne "$1" ] || ! echo "$found" | grep -q "$2"; then
        echo "mill3 after $3: ended with $result, and said:"
        echo "$found"
        failures=1
    fi
}

rm -rf changed
cp -r "$machines/mill3" changed
check_changed 2 'needs a "tool_mount"' '/tool_mount/d'
check_changed 2 'which has no tool holder "tool"' 's/name="tool"/name="cutter"/'
check_changed 1 'Faults: 0, near misses: 0, warnings: 1' '/workpiece_transform/s/="1,/="0.9,/'
check_changed 1 "has no collcheck" "/collcheck/d"
# All numbers stay, also those of the programme. Only the part is so large now that the facets of its hole count as gouges.
check_changed 1 'Faults: 2, near misses: 0, warnings: 0' 's/units="metric"/units="inch"/'
check_changed 1 'before the first move: vice hits table' \
    '/workpiece_transform/s/1,0,0,0,0,1"/1,-9,0,0,0,1"/;s/group1="spindle,head,tool_mount" group2="workpiece,stock"/group1="vice" group2="table"/'

# check_option expected-exit-code words-to-be-found option value machine [sed-script]: runs its clean programme after that
# change
check_option() {
    sed "${6-}" "$machines/$5/clean.txt" >changed/clean.txt
    found=$("$simulate" "$3" "$4" "$machines/$5/$5.xml" changed/clean.txt 2>&1)
    result=$?
    if [ "$result" -ne "$1" ] || ! echo "$found" | grep -q "$2"; then
        echo "$5/clean after ${6-nothing}, with $3 $4: ended with $result, and said:"
        echo "$found"
        failures=1
    fi
}

check_option 1 'operation 30, move 31, .*: tool 3 cuts 5.7. mm into the part' --clearance 0 mill3 's/-225$/-235/'
check_option 1 'Faults: 1, near misses: 0' --report report.xml mill3 's/-225$/-235/'
check_option 0 'Faults: 0, near misses: 6' --clearance 30 millturn
check_option 2 'clean.txt:5: the machine has no axis A. Its axes are X Y Z$' --clearance 0 mill3 's/^axes .*/axes X Y A/'
check_option 2 'missing/job.sim' --save missing/job.sim mill3
check_option 2 'collisions' --toolpath crashes mill3
exit $failures
