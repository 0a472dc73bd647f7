#!/bin/sh
# Runs both programmes of each sample machine: the clean one has to end without a fault, the other one with a crash.
# usage: simulate.sh path/to/simulate folder-of-machines
set -u
failures=0

# check machine programme expected-exit-code words-to-be-found
check() {
    found=$("$simulate" "$machines/$1/$1.xml" "$machines/$1/$2.txt")
    result=$?
    if [ "$result" -ne "$3" ] || ! echo "$found" | grep -q "$4"; then
        echo "$1/$2: ended with $result, and said:"
        echo "$found"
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
check mill3 crash 1 'move 7, .*tool hits vice'
check trunnion5 crash 1 'move 9, .*tool hits chuck'
check gantry5 crash 1 'move 9, .*tool hits floor_table'
check millturn crash 1 'move 8, .*tool hits main_chuck'
check wireedm crash 1 'move 12, .*upper_guide hits clamps'
exit $failures
