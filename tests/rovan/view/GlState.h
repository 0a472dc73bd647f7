/*
 * Takes a snapshot of the OpenGL context that is current on the calling thread, as lists of
 * numbers under readable names, and tells in text how two snapshots differ. Get runs the readers
 * one after another, and they all put their results through Add into the one map. GetDifferences
 * walks that map and looks up each name in the other snapshot. This works because the readers add
 * the same names whatever the state is, so a new entry must not depend on a condition. Reading
 * must leave the context as it was, apart from the error flag.
 */
#pragma once

#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <array>
#include <map>
#include <ostream>
#include <string>
#include <vector>

namespace tests
{

/// All that a host may have set of the current context of OpenGL, by its names.
class GlState final
{
public:
    using Values = std::vector<double>;

    // A context has to be current, as the calls of OpenGL below have nothing to ask otherwise.
    static GlState Get()
    {
        GlState state;
        state.ReadSwitches();
        state.ReadValues();
        state.ReadLights();
        state.ReadTextureUnits();
        state.ReadVertexArrays();
        // Comes last so that it also catches errors raised by the queries above. glGetError hands
        // out a flag and resets it, so an error left by earlier code shows up in this snapshot but
        // not in the next one, unless it is raised again.
        state.Add("error", {static_cast<double>(glGetError())});
        return state;
    }

    /// What isn't as in the other one. Empty when all is the same.
    [[nodiscard]] std::string GetDifferences(const GlState& other) const
    {
        // Each line has the value of this snapshot first and that of the other one second, such as
        // "blend: 1.000000 for 0.000000". A name that the other snapshot lacks makes at() throw
        // std::out_of_range. The values are compared exactly, without a tolerance.
        std::string text;
        for (const auto& [name, values] : m_values)
            if (const Values& others = other.m_values.at(name); values != others)
                text += name + ":" + Write(values) + " for" + Write(others) + "\n";
        return text;
    }

private:
    // std::to_string writes six decimals, so two values that differ by less than that can look the
    // same in the text although they are listed as different.
    static std::string Write(const Values& values)
    {
        std::string text;
        for (const double value : values)
            text += " " + std::to_string(value);
        return text;
    }

    // A second value under the same name replaces the first without notice, so names have to be
    // unique across all the readers.
    void Add(const std::string& name, Values values) { m_values[name] = std::move(values); }

    /// Some have up to 16 values.
    void AddValues(const std::string& name, GLenum setting)
    {
        // The query converts booleans, integers and floats to double and writes just as many as
        // the setting has. A viewport fills 4 of the 16, and the other 12 keep the zeros from
        // here, so they compare as equal. Without the zeros, leftovers of the stack would show up
        // as differences. A setting that the context doesn't know leaves all 16 at zero and raises
        // an error.
        std::array<double, 16> values{};
        glGetDoublev(setting, values.data());
        Add(name, {values.begin(), values.end()});
    }

    void ReadSwitches()
    {
        // Settings that glIsEnabled can answer belong here, and they are kept as 1 or 0. Those
        // with a value of their own go to ReadValues instead.
        const std::pair<const char*, GLenum> switches[] = {
            {"alpha test", GL_ALPHA_TEST},
            {"auto normal", GL_AUTO_NORMAL},
            {"blend", GL_BLEND},
            {"logic op", GL_COLOR_LOGIC_OP},
            {"color material", GL_COLOR_MATERIAL},
            {"color sum", GL_COLOR_SUM},
            {"cull face", GL_CULL_FACE},
            {"depth clamp", GL_DEPTH_CLAMP},
            {"depth test", GL_DEPTH_TEST},
            {"dither", GL_DITHER},
            {"fog", GL_FOG},
            {"srgb", GL_FRAMEBUFFER_SRGB},
            {"lighting", GL_LIGHTING},
            {"line smooth", GL_LINE_SMOOTH},
            {"line stipple", GL_LINE_STIPPLE},
            {"multisample", GL_MULTISAMPLE},
            {"normalize", GL_NORMALIZE},
            {"point smooth", GL_POINT_SMOOTH},
            {"point sprite", GL_POINT_SPRITE},
            {"offset fill", GL_POLYGON_OFFSET_FILL},
            {"offset line", GL_POLYGON_OFFSET_LINE},
            {"polygon smooth", GL_POLYGON_SMOOTH},
            {"polygon stipple", GL_POLYGON_STIPPLE},
            {"primitive restart", GL_PRIMITIVE_RESTART},
            {"program point size", GL_PROGRAM_POINT_SIZE},
            {"rescale normal", GL_RESCALE_NORMAL},
            {"alpha to coverage", GL_SAMPLE_ALPHA_TO_COVERAGE},
            {"scissor", GL_SCISSOR_TEST},
            {"stencil", GL_STENCIL_TEST},
            {"seamless", GL_TEXTURE_CUBE_MAP_SEAMLESS},
            {"two-sided program", GL_VERTEX_PROGRAM_TWO_SIDE},
        };
        for (const auto& [name, setting] : switches)
            Add(name, {static_cast<double>(glIsEnabled(setting))});
        // OpenGL promises at least six clip planes, and their constants are consecutive, so adding
        // the index to the first one is enough.
        for (GLenum index = 0; index < 6; ++index)
        {
            const std::string plane = "clip plane " + std::to_string(index);
            Add(plane + " is on", {static_cast<double>(glIsEnabled(GL_CLIP_PLANE0 + index))});
            // glGetClipPlane writes four doubles through the pointer, so the vector needs its size
            // beforehand. The equation is held in eye coordinates, hence a later change of the
            // modelview matrix doesn't alter it.
            Values equation(4);
            glGetClipPlane(GL_CLIP_PLANE0 + index, equation.data());
            Add(plane, equation);
        }
    }

    void ReadValues()
    {
        // Matrices fill all 16 numbers. The stack depths are read beside them because a push
        // without its pop leaves an equal matrix on top, and only the depth gives it away.
        // Bindings of textures aren't in this list, since they belong to a texture unit and are
        // read in ReadTextureUnits.
        const std::pair<const char*, GLenum> values[] = {
            {"active texture", GL_ACTIVE_TEXTURE},
            {"alpha func", GL_ALPHA_TEST_FUNC},
            {"alpha ref", GL_ALPHA_TEST_REF},
            {"array buffer", GL_ARRAY_BUFFER_BINDING},
            {"attributes pushed", GL_ATTRIB_STACK_DEPTH},
            {"blend color", GL_BLEND_COLOR},
            {"blend dst", GL_BLEND_DST_RGB},
            {"blend dst alpha", GL_BLEND_DST_ALPHA},
            {"blend equation", GL_BLEND_EQUATION_RGB},
            {"blend src", GL_BLEND_SRC_RGB},
            {"clamp color", GL_CLAMP_READ_COLOR},
            {"clear color", GL_COLOR_CLEAR_VALUE},
            {"clear depth", GL_DEPTH_CLEAR_VALUE},
            {"clear stencil", GL_STENCIL_CLEAR_VALUE},
            {"client active texture", GL_CLIENT_ACTIVE_TEXTURE},
            {"client attributes pushed", GL_CLIENT_ATTRIB_STACK_DEPTH},
            {"color", GL_CURRENT_COLOR},
            {"color material face", GL_COLOR_MATERIAL_FACE},
            {"color material parameter", GL_COLOR_MATERIAL_PARAMETER},
            {"color writemask", GL_COLOR_WRITEMASK},
            {"copy read buffer", GL_COPY_READ_BUFFER_BINDING},
            {"copy write buffer", GL_COPY_WRITE_BUFFER_BINDING},
            {"cull face mode", GL_CULL_FACE_MODE},
            {"current program", GL_CURRENT_PROGRAM},
            {"depth func", GL_DEPTH_FUNC},
            {"depth range", GL_DEPTH_RANGE},
            {"depth writemask", GL_DEPTH_WRITEMASK},
            {"draw buffer", GL_DRAW_BUFFER},
            {"draw framebuffer", GL_DRAW_FRAMEBUFFER_BINDING},
            {"element buffer", GL_ELEMENT_ARRAY_BUFFER_BINDING},
            {"fog color", GL_FOG_COLOR},
            {"fog density", GL_FOG_DENSITY},
            {"fog mode", GL_FOG_MODE},
            {"front face", GL_FRONT_FACE},
            {"light ambient", GL_LIGHT_MODEL_AMBIENT},
            {"light control", GL_LIGHT_MODEL_COLOR_CONTROL},
            {"light two sides", GL_LIGHT_MODEL_TWO_SIDE},
            {"line stipple pattern", GL_LINE_STIPPLE_PATTERN},
            {"line width", GL_LINE_WIDTH},
            {"list base", GL_LIST_BASE},
            {"list index", GL_LIST_INDEX},
            {"logic op mode", GL_LOGIC_OP_MODE},
            {"matrix mode", GL_MATRIX_MODE},
            {"modelview", GL_MODELVIEW_MATRIX},
            {"modelview depth", GL_MODELVIEW_STACK_DEPTH},
            {"name depth", GL_NAME_STACK_DEPTH},
            {"normal", GL_CURRENT_NORMAL},
            {"pack alignment", GL_PACK_ALIGNMENT},
            {"pack buffer", GL_PIXEL_PACK_BUFFER_BINDING},
            {"pack row length", GL_PACK_ROW_LENGTH},
            {"perspective hint", GL_PERSPECTIVE_CORRECTION_HINT},
            {"pixel map", GL_MAP_COLOR},
            {"pixel red scale", GL_RED_SCALE},
            {"point size", GL_POINT_SIZE},
            {"polygon mode", GL_POLYGON_MODE},
            {"polygon offset", GL_POLYGON_OFFSET_FACTOR},
            {"polygon offset units", GL_POLYGON_OFFSET_UNITS},
            {"projection", GL_PROJECTION_MATRIX},
            {"projection depth", GL_PROJECTION_STACK_DEPTH},
            {"provoking vertex", GL_PROVOKING_VERTEX},
            {"raster position", GL_CURRENT_RASTER_POSITION},
            {"read buffer", GL_READ_BUFFER},
            {"read framebuffer", GL_READ_FRAMEBUFFER_BINDING},
            {"render mode", GL_RENDER_MODE},
            {"renderbuffer", GL_RENDERBUFFER_BINDING},
            {"restart index", GL_PRIMITIVE_RESTART_INDEX},
            {"scissor box", GL_SCISSOR_BOX},
            {"shade model", GL_SHADE_MODEL},
            {"stencil func", GL_STENCIL_FUNC},
            {"stencil ref", GL_STENCIL_REF},
            {"stencil writemask", GL_STENCIL_WRITEMASK},
            {"texture buffer", GL_TEXTURE_BUFFER},
            {"uniform buffer", GL_UNIFORM_BUFFER_BINDING},
            {"unpack alignment", GL_UNPACK_ALIGNMENT},
            {"unpack buffer", GL_PIXEL_UNPACK_BUFFER_BINDING},
            {"unpack row length", GL_UNPACK_ROW_LENGTH},
            {"unpack skip rows", GL_UNPACK_SKIP_ROWS},
            {"vertex array", GL_VERTEX_ARRAY_BINDING},
            {"viewport", GL_VIEWPORT},
            {"zoom x", GL_ZOOM_X},
        };
        for (const auto& [name, setting] : values)
            AddValues(name, setting);
    }

    void ReadLights()
    {
        // Eight lights are the least that OpenGL promises, with consecutive constants like those
        // of the clip planes.
        for (GLenum index = 0; index < 8; ++index)
        {
            const GLenum light = GL_LIGHT0 + index;
            const std::string name = "light " + std::to_string(index);
            Add(name + " is on", {static_cast<double>(glIsEnabled(light))});
            // The setting goes into the name as the number of its constant: GL_AMBIENT is 0x1200,
            // so the ambient color of the first light is found under "light 0 4608".
            for (const GLenum setting : {GL_AMBIENT, GL_DIFFUSE, GL_SPECULAR, GL_POSITION, GL_SPOT_CUTOFF})
            {
                // The cutoff of the spot is a single number while the others have four, so the
                // zeros fill the remaining three.
                std::array<GLfloat, 4> values{};
                glGetLightfv(light, setting, values.data());
                Add(name + " " + std::to_string(setting), {values.begin(), values.end()});
            }
        }
        // Each face is asked for by itself, because glGetMaterialfv doesn't take
        // GL_FRONT_AND_BACK. As with the lights, the names contain the numbers of the constants,
        // and GL_SHININESS fills just one of the four values.
        for (const GLenum face : {GL_FRONT, GL_BACK})
            for (const GLenum setting : {GL_AMBIENT, GL_DIFFUSE, GL_SPECULAR, GL_EMISSION, GL_SHININESS})
            {
                std::array<GLfloat, 4> values{};
                glGetMaterialfv(face, setting, values.data());
                Add("material " + std::to_string(face) + " " + std::to_string(setting), {values.begin(), values.end()});
            }
    }

    /// Leaves the active unit as it was.
    void ReadTextureUnits()
    {
        // What follows belongs to the active unit, so each unit has to be made active before it
        // can be read. The answer is a constant such as GL_TEXTURE0 + 2 and not the bare index,
        // which is why it can be passed back unchanged at the end.
        GLint active = 0;
        glGetIntegerv(GL_ACTIVE_TEXTURE, &active);
        // Only the first four units are compared, so a change in a higher one goes unnoticed,
        // except for which unit is active.
        for (GLenum unit = 0; unit < 4; ++unit)
        {
            glActiveTexture(GL_TEXTURE0 + unit);
            const std::string name = "unit " + std::to_string(unit) + " ";
            // Enabling a kind of texture and generating coordinates are switches of the unit,
            // unlike those in ReadSwitches, which count for the whole context.
            for (const GLenum kind : {GL_TEXTURE_1D,
                                      GL_TEXTURE_2D,
                                      GL_TEXTURE_3D,
                                      GL_TEXTURE_CUBE_MAP,
                                      GL_TEXTURE_GEN_S,
                                      GL_TEXTURE_GEN_T,
                                      GL_TEXTURE_GEN_R})
                Add(name + "has " + std::to_string(kind), {static_cast<double>(glIsEnabled(kind))});
            AddValues(name + "1D", GL_TEXTURE_BINDING_1D);
            AddValues(name + "2D", GL_TEXTURE_BINDING_2D);
            AddValues(name + "3D", GL_TEXTURE_BINDING_3D);
            AddValues(name + "cube", GL_TEXTURE_BINDING_CUBE_MAP);
            AddValues(name + "sampler", GL_SAMPLER_BINDING);
            AddValues(name + "matrix", GL_TEXTURE_MATRIX);
            AddValues(name + "matrix depth", GL_TEXTURE_STACK_DEPTH);
            AddValues(name + "coordinates", GL_CURRENT_TEXTURE_COORDS);
            GLint mode = 0;
            // Both modes start at zero, so a query that fails still gives the same number in each
            // snapshot. The mode of generation is read for the S coordinate alone.
            glGetTexEnviv(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, &mode);
            GLint generation = 0;
            glGetTexGeniv(GL_S, GL_TEXTURE_GEN_MODE, &generation);
            Add(name + "modes", {static_cast<double>(mode), static_cast<double>(generation)});
        }
        // Without this the snapshot itself would leave the last unit of the loop active, and a
        // second snapshot would report that as a difference made by the code under test.
        glActiveTexture(static_cast<GLenum>(active));
    }

    void ReadVertexArrays()
    {
        // The switch for texture coordinates is that of the client active unit, which is a
        // different setting from the active unit and is kept among the values as "client active
        // texture".
        const std::pair<const char*, GLenum> arrays[] = {{"vertices", GL_VERTEX_ARRAY},
                                                         {"normals", GL_NORMAL_ARRAY},
                                                         {"colors", GL_COLOR_ARRAY},
                                                         {"texture coordinates", GL_TEXTURE_COORD_ARRAY},
                                                         {"edge flags", GL_EDGE_FLAG_ARRAY}};
        for (const auto& [name, array] : arrays)
            Add(name, {static_cast<double>(glIsEnabled(array))});
        const std::pair<const char*, GLenum> pointers[] = {{"vertex pointer", GL_VERTEX_ARRAY_POINTER},
                                                           {"normal pointer", GL_NORMAL_ARRAY_POINTER},
                                                           {"color pointer", GL_COLOR_ARRAY_POINTER}};
        for (const auto& [name, pointer] : pointers)
        {
            // If a buffer was bound when the pointer was set, this is an offset into that buffer
            // and not an address. A double holds integers exactly up to 2 to the power of 53,
            // which is enough for the usual 48-bit addresses.
            void* address = nullptr;
            glGetPointerv(pointer, &address);
            Add(name, {static_cast<double>(reinterpret_cast<std::uintptr_t>(address))});
        }
        // Only whether the first four generic attributes are enabled is kept, not where their data
        // lies.
        for (GLuint index = 0; index < 4; ++index)
        {
            GLint isOn = 0;
            glGetVertexAttribiv(index, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &isOn);
            Add("attribute " + std::to_string(index), {static_cast<double>(isOn)});
        }
    }

    // Being sorted by name, it makes the lines of GetDifferences come in the same order on each
    // run.
    std::map<std::string, Values> m_values;
};

} // namespace tests
