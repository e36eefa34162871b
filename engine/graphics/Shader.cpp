#include "engine/graphics/Shader.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>
#include <utility>

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/Texture.h"

namespace {

template<class T>
struct Named {
    std::string_view name;
    T value;
};

constexpr Named<PropertyKind> kinds[] = {{"float", PropertyKind::number},    {"int", PropertyKind::integer},
                                         {"vector", PropertyKind::vector},   {"color", PropertyKind::color},
                                         {"light", PropertyKind::light},     {"matrix", PropertyKind::matrix},
                                         {"texture", PropertyKind::texture}, {"cube", PropertyKind::cube}};
constexpr Named<int> cullModes[] = {{"off", static_cast<int>(CullMode::off)},
                                    {"front", static_cast<int>(CullMode::front)},
                                    {"back", static_cast<int>(CullMode::back)}};
constexpr Named<int> switches[] = {{"off", 0}, {"on", 1}};
constexpr Named<BlendMode> blendModes[] = {{"off", BlendMode::off},
                                           {"alpha", BlendMode::alpha},
                                           {"premultiplied", BlendMode::premultiplied},
                                           {"add", BlendMode::add},
                                           {"multiply", BlendMode::multiply}};
constexpr Named<DepthTest> depthTests[] = {{"always", DepthTest::always},
                                           {"less", DepthTest::less},
                                           {"lessOrEqual", DepthTest::lessOrEqual},
                                           {"equal", DepthTest::equal},
                                           {"greater", DepthTest::greater}};

// Reads one file line by line; the parts that a shader uses go into the same shader.
class Parser {
public:
    Parser(Shader& shader, std::string folder) : shader(shader), folder(std::move(folder)) {}

    void read(std::string_view text, const std::string& fileName, bool isPart) {
        file = fileName;
        part = isPart;
        line = 0;
        section = nullptr;
        shader.files.push_back(fileName);
        // The number is taken before any statement is read, since a use statement adds further
        // files. Sections remember it together with the line of their statement, so that their
        // code can be traced to its source.
        const int fileIndex = static_cast<int>(shader.files.size()) - 1;
        while (!text.empty()) {
            // The last line may lack its line break: then end is the size of the rest, and
            // removing no more than that leaves an empty text and ends the loop.
            const std::size_t end = std::min(text.find('\n'), text.size());
            std::string_view row = text.substr(0, end);
            text.remove_prefix(std::min(end + 1, text.size()));
            ++line;
            if (!row.empty() && row.back() == '\r') row.remove_suffix(1);
            const bool indented = !row.empty() && (row[0] == ' ' || row[0] == '\t');
            if (indented || row.empty()) {
                // Empty lines go into the section too, which keeps its line count in step with the
                // file.
                if (section) (section->text += row) += '\n';
                if (!section && row.find_first_not_of(" \t") != std::string_view::npos)
                    fail("code outside of a section; sections are: code varyings vertex fragment");
                continue;
            }
            // A line at the margin closes the section, also a comment with #. Directives within
            // shader code therefore have to be indented. This also drops the pointer before a
            // statement adds to the code or the passes, which could move the section it points to.
            section = nullptr;
            if (row[0] != '#') readStatement(row, fileIndex);
        }
    }

private:
    [[noreturn]] void fail(const std::string& what) const { throw ShaderError(file, line, what); }

    std::string word(const char* what) {
        std::string result;
        if (!(words >> result)) fail(std::string(what) + " is missing");
        return result;
    }

    template<class T, std::size_t n>
    std::optional<T> find(const Named<T> (&table)[n], std::string_view name) {
        for (const Named<T>& entry : table)
            if (entry.name == name) return entry.value;
        return {};
    }

    template<class T, std::size_t n>
    T choose(const Named<T> (&table)[n], const std::string& name) {
        if (const auto found = find(table, name)) return *found;
        std::string choices;
        for (const Named<T>& entry : table) (choices += ' ') += entry.name;
        fail("there is no \"" + name + "\"; there are:" + choices);
    }

    template<std::size_t n>
    PassSetting setting(const Named<int> (&table)[n], const std::string& text) {
        // A word that starts with an underscore is a property: cull _Cull gives its id, cull off
        // the number from the table. The text comes from word and so is never empty.
        if (text[0] == '_') return {0, propertyId(text)};
        return {choose(table, text)};
    }

    float number(const std::string& text) const {
        float value = 0;
        if (!parseNumber(text, value)) fail("\"" + text + "\" is no number");
        return value;
    }

    void readStatement(std::string_view row, int fileIndex) {
        words = std::istringstream(std::string(row));
        const std::string statement = word("statement");
        if (statement == "property") return readProperty();
        if (statement == "keyword") {
            // A name that is known already, perhaps from a part, isn't added again, so the limit
            // counts the different keywords of the shader and its parts together.
            for (std::string name; words >> name;)
                if (std::ranges::find(shader.keywords, name) == shader.keywords.end()) shader.keywords.push_back(name);
            if (shader.keywords.size() > 64) fail("more than 64 keywords");
            return;
        }
        if (statement == "code") {
            shader.code.push_back({"", fileIndex, line});
            section = &shader.code.back();
            return;
        }
        // This also forbids use within a part, so parts can't include one another and reading goes
        // one level deep.
        if (part) fail("a part can't hold \"" + statement + "\"; it may hold: property keyword code");
        if (statement == "shader") {
            // Takes the rest of the line, so a name may contain spaces.
            std::getline(words >> std::ws, shader.name);
        } else if (statement == "queue") {
            shader.queue = static_cast<int>(number(word("number of the queue")));
        } else if (statement == "tag") {
            const std::string name = word("name of the tag");
            shader.tags[name] = word("value of the tag");
        } else if (statement == "use") {
            usePart(word("name of the part"));
        } else if (statement == "pass") {
            readPass();
        } else if (statement == "varyings" || statement == "vertex" || statement == "fragment") {
            if (shader.passes.empty()) fail("\"" + statement + "\" stands before the first pass");
            ShaderPass& pass = shader.passes.back();
            // These sections belong to the last pass. A second one of the same kind in that pass
            // replaces the first, whereas each code statement adds another.
            section = statement == "vertex" ? &pass.vertex : statement == "fragment" ? &pass.fragment : &pass.varyings;
            *section = {"", fileIndex, line};
        } else {
            fail("unknown statement \"" + statement +
                 "\"; there are: shader queue tag use keyword property pass varyings vertex fragment code");
        }
    }

    void readPass() {
        ShaderPass& pass = shader.passes.emplace_back();
        pass.name = word("name of the pass");
        for (std::string option; words >> option;) {
            const std::string value = word(("value of " + option).c_str());
            if (option == "cull")
                pass.cull = setting(cullModes, value);
            else if (option == "write")
                pass.depthWrite = setting(switches, value);
            else if (option == "blend")
                pass.blend = choose(blendModes, value);
            else if (option == "test")
                pass.depthTest = choose(depthTests, value);
            else if (option == "offset")
                pass.depthOffset = number(value);
            else
                fail("a pass has no \"" + option + "\"; it has: cull write blend test offset");
        }
    }

    void readProperty() {
        ShaderProperty property;
        std::string kind = word("kind of the property");
        // An array has its size in brackets: vector[4] is cut at index 6 into the kind vector and
        // the size 4. The kind has to lose its brackets before it is looked up in the table.
        if (const std::size_t bracket = kind.find('['); bracket != std::string::npos) {
            property.arraySize = static_cast<int>(number(kind.substr(bracket + 1, kind.find(']') - bracket - 1)));
            if (property.arraySize < 1 || property.arraySize > 256) fail("an array has 1 to 256 values");
            kind.resize(bracket);
        }
        property.kind = choose(kinds, kind);
        property.id = propertyId(word("name of the property"));
        std::vector<std::string> values;
        for (std::string value; words >> value;) {
            if (value == "instanced")
                property.instanced = true;
            else
                values.push_back(value);
        }
        property.fallback = fallback(property, values);
        // The type of the default is what counts here, so arrays, integers, matrices and textures
        // are turned away.
        if (property.instanced && !std::holds_alternative<Vec4>(property.fallback) &&
            !std::holds_alternative<Color>(property.fallback) && !std::holds_alternative<float>(property.fallback))
            fail("only single numbers, vectors and colours can be instanced");
        // The later statement wins and keeps the place of the earlier one. A shader that wants
        // another default must therefore state it after its use line, or the part overwrites it.
        const auto known = std::ranges::find(shader.properties, property.id, &ShaderProperty::id);
        if (known == shader.properties.end())
            shader.properties.push_back(std::move(property));
        else
            *known = std::move(property);  // a shader may change the default of a part that it uses
    }

    PropertyValue fallback(const ShaderProperty& property, const std::vector<std::string>& values) {
        if (property.kind == PropertyKind::texture || property.kind == PropertyKind::cube) {
            const std::string name = values.empty() ? "white" : values[0];
            auto texture = Texture::plain(name);
            if (!texture) fail("there is no plain texture \"" + name + "\"; there are: white black grey clear flat");
            return texture;
        }
        // Missing numbers are 0, except the fourth, which is 1 unless the kind is vector: 1 0.5
        // gives 1, 0.5, 0, 1 as a color and 1, 0.5, 0, 0 as a vector.
        float numbers[4] = {0, 0, 0, property.kind == PropertyKind::vector ? 0.0f : 1.0f};
        if (values.size() > 4) fail("more than four numbers");
        for (std::size_t i = 0; i < values.size(); ++i) numbers[i] = number(values[i]);
        if (property.arraySize > 0) {
            const auto size = static_cast<std::size_t>(property.arraySize);
            if (property.kind == PropertyKind::number) return std::vector<float>(size, numbers[0]);
            if (property.kind == PropertyKind::matrix) return std::vector<Matrix4>(size);
            return std::vector<Vec4>(size, Vec4{numbers[0], numbers[1], numbers[2], numbers[3]});
        }
        switch (property.kind) {
            case PropertyKind::number:
                return numbers[0];
            case PropertyKind::integer:
                return static_cast<int>(numbers[0]);
            case PropertyKind::vector:
                return Vec4{numbers[0], numbers[1], numbers[2], numbers[3]};
            case PropertyKind::matrix:
                return Matrix4();
            default:
                return Color{numbers[0], numbers[1], numbers[2], numbers[3]};
        }
    }

    void usePart(const std::string& name) {
        const std::string path = folder + "/" + name + ".part";
        std::ifstream in(path);
        if (!in) fail("there is no part " + path);
        std::stringstream text;
        text << in.rdbuf();
        // A Parser of its own leaves the file, line and words of this one as they are, and errors
        // in the part name the part's file.
        Parser(shader, folder).read(text.str(), path, true);
    }

    Shader& shader;
    const std::string folder;
    std::string file;
    bool part = false;
    int line = 0;
    ShaderCode* section = nullptr;
    std::istringstream words;
};

// An unreadable file gives an empty text, which Shader::parse then refuses for its missing name.
std::string readFile(const std::filesystem::path& path) {
    std::ifstream in(path, std::ios::binary);
    std::stringstream text;
    text << in.rdbuf();
    return text.str();
}

// The name in the file's "shader" line, so that the folder can be searched without reading all of every file.
std::string nameInFile(const std::filesystem::path& path) {
    std::ifstream in(path);
    for (std::string row; std::getline(in, row);)
        if (row.starts_with("shader ")) {
            // Blanks at both ends are cut, also a carriage return at the end of the line, as they
            // would keep findShader from matching the name.
            const std::size_t start = row.find_first_not_of(" \t", 6);
            const std::size_t end = row.find_last_not_of(" \t\r");
            return start == std::string::npos ? "" : row.substr(start, end - start + 1);
        }
    return "";
}

struct Library {
    std::string folder = "content/shaders";
    std::map<std::string, std::filesystem::path, std::less<>> files;
    std::map<std::string, std::shared_ptr<Shader>, std::less<>> loaded;
    bool searched = false;

    void search() {
        // Marked before the search, so a folder that can't be read is reported once and not tried
        // again until setShaderFolder is called.
        if (std::exchange(searched, true)) return;
        std::error_code error;
        // If two files carry the same name, the one visited later counts, and the order of
        // visiting isn't fixed.
        for (const auto& entry : std::filesystem::directory_iterator(folder, error))
            if (entry.path().extension() == ".shader") files[nameInFile(entry.path())] = entry.path();
        if (error) logError("The shader folder " + folder + " can't be read: " + error.message());
    }
};

Library& library() {
    static Library instance;
    return instance;
}

// A checkerboard with cells of 8 pixels, magenta and nearly black: pixel 20, 4 lies in cell 2, 0,
// whose even sum gives magenta; pixel 12, 4 lies in cell 1, 0 and gets the dark colour. The text
// uses no part, so it can be parsed without a folder.
constexpr std::string_view standInText = R"(shader Stand-in
pass Main cull off
vertex
    void main() { gl_Position = toClip(toWorld(position)); }
fragment
    void main() {
        vec2 cell = floor(gl_FragCoord.xy / 8.0);
        result = mod(cell.x + cell.y, 2.0) < 1.0 ? vec4(1.0, 0.0, 1.0, 1.0) : vec4(0.1, 0.0, 0.1, 1.0);
    }
)";

}  // namespace

std::shared_ptr<Shader> Shader::parse(std::string_view text, const std::string& file, const std::string& folder) {
    auto shader = std::make_shared<Shader>();
    Parser(*shader, folder).read(text, file, false);
    if (shader->name.empty()) throw ShaderError(file, 1, "the line \"shader <name>\" is missing");
    if (shader->passes.empty()) throw ShaderError(file, 1, "the shader has no pass");
    return shader;
}

const ShaderProperty* Shader::property(PropertyId id) const {
    const auto found = std::ranges::find(properties, id, &ShaderProperty::id);
    return found == properties.end() ? nullptr : &*found;
}

std::shared_ptr<Shader> findShader(std::string_view name) {
    Library& shaders = library();
    if (const auto known = shaders.loaded.find(name); known != shaders.loaded.end()) return known->second;
    shaders.search();
    const auto file = shaders.files.find(name);
    if (file == shaders.files.end()) return nullptr;
    std::shared_ptr<Shader> shader;
    try {
        shader = Shader::parse(readFile(file->second), file->second.string(), shaders.folder);
    } catch (const ShaderError& error) {
        logError(error.message());
        shader = std::make_shared<Shader>(*standInShader());
        shader->name = name;
    }
    return shaders.loaded[std::string(name)] = shader;
}

std::vector<std::string> shaderNames() {
    library().search();
    // Sorted by name, as the map is. Files that would fail to parse are listed too, since the
    // search reads no further than their shader line.
    std::vector<std::string> names;
    for (const auto& [name, path] : library().files) names.push_back(name);
    return names;
}

std::shared_ptr<Shader> standInShader() {
    static const std::shared_ptr<Shader> instance = Shader::parse(standInText, "stand-in", "");
    return instance;
}

void setShaderFolder(const std::string& folder) {
    // Forgets the files and the loaded shaders, so that names are searched for anew. Shaders
    // already handed out live on with those who hold them.
    library() = Library();
    library().folder = folder;
}
