// Calls what hosts call besides the simulation itself, by the names and with the arguments that they know: a change of
// either would stop their programs from being built, or from being asked.

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dGeometryVisitorParam.h>
#include <cadcam/stl/vxTSTLTranslator.h>
#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vxTPContour.h>
#include <cadcam/toolpath/vxTPHelixFit.h>
#include <cadcam/toolpath/vxTPLink.h>
#include <cadcam/tools/revolved/barrelgeometry.h>
#include <cadcam/tools/revolved/visitrevolvedtool.h>
#include <cadcam/values/vectors.h>
#include <misc/core/floatfaults.h>
#include <misc/numbers/vxPolynomial.h>
#include <misc/numbers/vxValueValidator.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/toolpath/data/vxExtendedASCIIWriter.h>

#include <cstdio>
#include <list>

namespace
{

using Mesh = cadcam::vxTMesh<float>;
using Point = cadcam::vxTPoint3d<float>;
using Units = measures::vxUnitsFactory::Units;

// Counts failed checks over the whole run and becomes the exit code of the program.
int faults = 0;

// Reports a failure and goes on, so that one run names everything that has changed.
void Check(bool isRight, const char* what)
{
    if (!isRight)
    {
        std::printf("wrong: %s\n", what);
        ++faults;
    }
}

Mesh MakeTriangle(Units units)
{
    return Mesh({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, {{.points = {0, 1, 2}, .normal = {0, 0, 1}}}, units);
}

/// Has all meshes itself. Nothing here says "override", so that only the same arguments make it be asked.
class Database : public vxIMachineStream
{
public:
    using vxIMachineStream::vxIMachineStream;

    // Moves every name into a folder that FileExists recognises by the word "database", so no real
    // file is needed there.
    virtual void ResolveFileName(misc::vxFileName& name) { name.SetFolder(u"D:\\database"); }
    virtual bool FileExists(misc::vxstring path) { return path.find(u"database") != misc::vxstring::npos; }
    virtual bool IsMissingOrEmpty(misc::vxstring) { return false; }
    virtual bool ProvidesMeshes() { return true; }
    virtual misc::vxAutoPointer<Mesh> GetMesh(misc::vxstring, Units units)
    {
        // The only trace of a call from the library. If the arguments of the base class's function
        // changed, this one would merely hide it and the count would stay 0.
        ++askedMeshes;
        return misc::MakeAutoPointer<Mesh>(MakeTriangle(units));
    }
    virtual misc::vxAutoPointer<vxFileNameStream> OpenDefinitionFile()
    {
        return misc::MakeAutoPointer<vxFileNameStream>(true, GetFolder() + GetFileName());
    }

    int askedMeshes = 0;
};

// Reads a whole machine definition with the host's own stream. Errors in reading arrive as
// exceptions in main.
void LoadMachine(const char* path)
{
    Database files(path);
    const auto machine = rovan::vxV2XMLReader(files).Read();
    Check(files.askedMeshes > 0, "a host is asked for its meshes");
    // The flag is the true that OpenDefinitionFile passes to the stream.
    Check(files.OpenDefinitionFile()->GetFlag(), "a file's flag");
    misc::vxFileName picture;
    // No picture is found, yet the name passed in has changed: it is left with the extension
    // "gif".
    Check(!files.FindImageFile(picture) && picture.GetExtension() == u"gif", "the picture of a machine");
}

// Has a case for lines and none for arcs, which VisitCurves uses to reach the default behaviour of
// the base class.
class LineCounter : public cadcam::vx2dGeometryConstVisitorParam<double>
{
public:
    void Visit(const cadcam::vx2dLine<double>&) override { ++count; }
    int count = 0;
};

void VisitCurves()
{
    LineCounter counter;
    cadcam::vx2dLine<double>({0, 0}, {1, 0}).AcceptVisitor(counter);
    Check(counter.count == 1, "a visitor of curves");
    try
    {
        cadcam::vx2dArc<double>({0, 0}, 1, 0, 90).AcceptVisitor(counter);
        // Reached only if the arc was accepted without an exception, which counts as a fault.
        Check(false, "a curve without a case");
    }
    catch (const misc::vxException& error)
    {
        // The text itself is compared, so rewording the message makes this fail.
        Check(error.GetMessage() == u"Not implemented", "the error of a curve without a case");
    }
    Check(cadcam::VisitRevolvedTool(cadcam::vxEndMill(), [](const cadcam::vxEndMill&) { return true; }),
          "a visitor of mills");
}

void Calculate()
{
    Check(measures::GetScaleFactor(measures::vxUnitsFactory::Inch, measures::vxUnitsFactory::Metric) == 25.4, "inches");
    // From the x axis to the negative y axis is a quarter turn clockwise, hence the negative sign.
    Check(cadcam::GetSignedAngle({1, 0}, {0, -1}) < 0, "an angle in the plane");
    // Parallel vectors of different lengths: the result must be exactly 0, so lengths may not
    // leave a rounding error.
    Check(cadcam::GetVectorAngle({1, 0, 0}, {2, 0, 0}) == 0, "an angle in space");
    Check(cadcam::GetAngleDeg<double>({0, 1}) == 90, "the angle of a direction");
    // A bulge is the tangent of a quarter of the arc's angle, so 1 means a half circle. Its chord
    // from 0 to 2 is the diameter, which gives the radius of 1 that the helix has to take over.
    const auto arc = geoDef::MakeArcCircleFromBulge({0, 0, 0}, {2, 0, 0}, {0, 0, 1}, 1);
    Check(geoDef::MakeHelixFromArc(arc, 1).GetBase().radius == 1, "an arc and its helix");
    // The 2 is no constant term, or the value at 3 would be 2 and not 0.
    Check(mathdef::vxPolynomial(2).Evaluate(3) == 0, "a polynomial");
    // By Pythagoras: the root of 5 * 5 - 3 * 3 is 4.
    Check(cadcam::GetHalfChord(5, 3) == 4, "a chord");
    misc::EnableFloatExceptions(0);
}

// Writes a triangle to the given path and reads it back, then changes points through iterators,
// through a shared vector and through the mesh. The steps build on each other, since all of them
// use the same mesh.
void UseMeshes(const char* path)
{
    using Translator = cadcam::vxTSTLTranslator<float, Point, Point>;
    const misc::vxFileName file(path, false);
    Mesh mesh = MakeTriangle(measures::vxUnitsFactory::Metric);
    Translator::WriteSTLFile(file, mesh, true, false);
    cadcam::vxSTLColorInfo colors;
    // Reads into the mesh that already has a triangle; the count of 1 afterwards shows that the
    // old one is replaced, not added to.
    Translator::ReadSTLFile(file, mesh, colors, true, true);
    Check(mesh.GetNumberOfTriangles() == 1 && !colors.hasColor, "an STL file");
    Check(!cadcam::ParseSTLHeader("no colour").hasColor, "the header of an STL file");

    for (auto point = mesh.GetPointsBegin(); point != mesh.GetPointsEnd(); ++point)
        point->z = 5;
    // The box has to follow writes through the iterators, about which the mesh is not told. The
    // list of normals is empty, although the triangle carries a normal of its own.
    Check(mesh.GetBoundingBox().min.z == 5 && mesh.GetNormalsBegin() == mesh.GetNormalsEnd(), "points one by one");

    const auto points = misc::MakeAutoPointer<std::vector<Point>>(mesh.GetPoints());
    // From here on the mesh and this function share one vector of points. A copy would break both
    // of the next checks, which write on one side and look at the other.
    mesh.SetMeshData(points, misc::MakeAutoPointer<std::vector<Mesh::Triangle>>(mesh.GetTriangles()));
    points->front().x = -3;
    Check(mesh.GetBoundingBox().min.x == -3, "a mesh on the host's points");
    mesh.SetPoint(0, {-4, 0, 0}, true);
    Check(points->front().x == -4, "the host's points in a mesh");

    cadcam::vx3dBoundingBox<float> box = mesh.GetBoundingBox();
    // The smallest x was -4 after SetPoint, and one unit more on each side makes it -5.
    Check(box.Inflate(1, 1, 1).min.x == -5, "a larger box");
}

void MakeToolpath()
{
    // Returns a pointer to the base class, because the type of the list below is deduced from its
    // elements.
    const auto makeMove = [](double x, double y)
    {
        return misc::vxAutoPointer<cadcam::vxCNCMove>(
            misc::MakeAutoPointer<cadcam::vx3axMove>(cadcam::vxTPoint3d<double>{x, y, 0}));
    };
    const std::list moves = {makeMove(0, 1), makeMove(-1, 0)};
    // The start (1, 0) and the moves to (0, 1) and (-1, 0) lie on the unit circle around the z
    // axis. The start does not count, so two moves fit.
    const cadcam::vxTPHelixFit fit(
        makeMove(1, 0), cadcam::vxTPoint3d<double>{0, 0, 1}, 1.0, 0.01, 1.0, moves.begin(), moves.end());
    Check(fit.GetMoveCount() == 2, "moves on an arc");
    const cadcam::vxTPHelixFit same(makeMove(1, 0),
                                    misc::MakeAutoPointer<cadcam::vxTPHelixFit::Helix>(fit.GetHelix()),
                                    0.01,
                                    1.0,
                                    moves.begin(),
                                    moves.end());
    Check(same.GetHelix().GetBase().radius == fit.GetHelix().GetBase().radius, "moves on a helix");

    cadcam::vxTPContour contour;
    // The same index must mean the same attribute in a contour and in a link that is made from its
    // values.
    contour.Set<19>(7);
    Check(cadcam::vxTPLink(contour.GetValues()).Get<19>() == 7, "a section with attributes");
}

/// Allows what is even.
class EvenValues : public misc::vxValueValidator<double>
{
public:
    bool IsValid(const double& value) const override
    {
        // Counts in steps of 2 from -1e6, which is even itself, so that 4 is hit and 5 is not.
        // Values beyond a million are outside the range.
        return misc::vxSteppingBasedDiscreteValueValidator<double>(-1e6, 1e6, 2).IsValid(value);
    }
    void AcceptVisitor(misc::vxValueValidatorVisitor<double>& visitor) const override { visitor.Visit(*this); }
    misc::vxAutoPointer<misc::vxValueValidator<double>> Clone() const override
    {
        // Copies with the derived type, so that the rule survives cloning; RestrictAxes puts its
        // first question to a clone.
        return misc::MakeAutoPointer<EvenValues>(*this);
    }
};

void RestrictAxes()
{
    const misc::vxListBasedDiscreteValueValidator<double> places(std::list<double>{0, 90});
    Check(places.Clone()->IsValid(90) && !places.Clone()->IsValid(45), "listed values");
    Check(EvenValues().Clone()->IsValid(4) && !EvenValues().IsValid(5), "a host's own values");
}

void WriteLines(const misc::vxstring& path)
{
    rovan::vxEASCIIParser::coloredPolyLine line;
    line.polyLine.GetPoints() = {{0, 0, 0}, {1, 2, 3}};
    misc::vxOFStream stream(path, std::ios_base::out);
    rovan::vxExtendedASCIIWriter(stream).Write(std::list<rovan::vxEASCIIParser::coloredPolyLine>{line});
    // Has to come before the reading, as the text may still be in the stream's buffer until then.
    stream.close();
    Check(rovan::vxEASCIIParser::ReadFile(path)->front().polyLine.GetPoints().size() == 2, "lines in a file");
}

} // namespace

// Needs the path of a machine definition as its first argument, and a current folder in which it
// may create two files. An exception from any step ends the run with 1, without the remaining
// checks.
int main(int, char** argv)
try
{
    LoadMachine(argv[1]);
    VisitCurves();
    Calculate();
    UseMeshes("triangle.stl");
    MakeToolpath();
    RestrictAxes();
    WriteLines("lines.txt");
    std::puts(faults == 0 ? "all as hosts know it" : "some names have changed");
    return faults;
}
catch (const misc::vxException& error)
{
    std::puts(error.GetMessageWithHistory().ToAscii().c_str());
    return 1;
}
