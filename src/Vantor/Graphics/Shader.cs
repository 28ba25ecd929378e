using System.Collections.Immutable;
using System.Text;
using System.Text.RegularExpressions;

namespace Vantor.Graphics;

/// <summary>
/// A program written in GLSL under content/shaders/, compiled when something is first drawn with it. One file contains both stages, under
/// <c>#ifdef VERTEX</c> and <c>#ifdef FRAGMENT</c>, and the default settings of its materials:
/// <c>#pragma queue Geometry</c>, <c>blend Opaque</c>, <c>cull Back</c>, <c>depth write</c> (or <c>test</c>, <c>off</c>).
/// The shader writes colours multiplied by their alpha.
/// </summary>
public sealed partial class Shader : Asset
{
    static readonly Dictionary<string, int> Ids = [];
    static readonly PropertyBlock GlobalValues = new();
    static readonly HashSet<string> Keywords = [];
    /// <summary>Shaders that have compiled programs.</summary>
    static readonly List<Shader> Compiled = [];
    static int keywordChanges;
    static bool compilerIsThere;

    static Shader() => Assets.Register<Shader>(static (id, file) => new(id, Encoding.UTF8.GetString(file)), "shaders", ".glsl");

    readonly string source;
    readonly List<string> files = [];
    readonly Dictionary<string, ShaderProgram> variants = [];
    ShaderProgram? program;
    int programChanges = -1;
    ImmutableArray<string> programKeywords;
    IGraphicsDevice? device;
    /// <summary>The uniforms with their initial values. They are kept when the programs are freed.</summary>
    ShaderUniform[]? uniforms;
    long lastUse;

    public Shader(string name, string source)
    {
        Name = name;
        this.source = Include(name, source, 0);
        foreach (Match pragma in Pragma().Matches(this.source))
        {
            var value = pragma.Groups[2].Value;
            switch (pragma.Groups[1].Value)
            {
                case "queue":
                    Queue = value switch
                    {
                        "Background" => 1000, "Geometry" => 2000, "Transparent" => 3000, "Overlay" => 4000, _ => int.Parse(value),
                    };
                    break;
                case "blend": Blend = Enum.Parse<BlendMode>(value); break;
                case "cull": Cull = Enum.Parse<CullMode>(value); break;
                case "depth":
                    TestsDepth = value != "off";
                    WritesDepth = value == "write";
                    break;
                case "keep": KeepsObjects = value == "objects"; break;
            }
        }
    }

    internal int Queue { get; } = RenderQueue.Transparent;
    internal BlendMode Blend { get; } = BlendMode.Alpha;
    internal CullMode Cull { get; } = CullMode.None;
    internal bool TestsDepth { get; } = true;
    internal bool WritesDepth { get; }
    /// <summary>
    /// Whether the shader needs vertices in their object's own space, so that objects can't be drawn together. Set by <c>#pragma keep
    /// objects</c>.
    /// </summary>
    internal bool KeepsObjects { get; }

    /// <summary>Returns the number that stands for a property's name in every material.</summary>
    public static int Property(string name)
    {
        lock (Ids)
        {
            if (!Ids.TryGetValue(name, out var id)) Ids[name] = id = Ids.Count + 1;
            return id;
        }
    }

    /// <summary>Whether the shader's text declares a value of that name.</summary>
    public bool Has(string property) => Regex.IsMatch(source, $@"\buniform\b[^;]*\b{Regex.Escape(property)}\b");

    internal static PropertyBlock Globals => GlobalValues;

    // These values apply to all shaders. If a material has a value of the same name, that one is used.
    public static void SetGlobal(int property, float value) => GlobalValues.Set(property, value);
    public static void SetGlobal(int property, Vector4 value) => GlobalValues.Set(property, value);
    public static void SetGlobal(int property, ReadOnlySpan<Vector4> values) => GlobalValues.Set(property, values);
    public static void SetGlobal(int property, Texture? value) => GlobalValues.Set(property, value);

    /// <summary>Defines a keyword in all shaders that contain it.</summary>
    public static void SetKeyword(string name, bool on)
    {
        lock (Keywords)
        {
            if (on ? Keywords.Add(name) : Keywords.Remove(name)) keywordChanges++;
        }
    }

    internal static void Forget()
    {
        GlobalValues.Clear();
        Keywords.Clear();
        keywordChanges++;
        broken = null;
        Compiled.Clear();
    }

    /// <summary>Returns the program for the keywords that are on. It is compiled at the first request.</summary>
    internal ShaderProgram GetProgram(IGraphicsDevice device) => GetProgram(device, []);

    /// <param name="own">The keywords of a material.</param>
    internal ShaderProgram GetProgram(IGraphicsDevice device, ImmutableArray<string> own)
    {
        lastUse = Environment.TickCount64;
        if (this.program != null && programChanges == keywordChanges && programKeywords == own && this.device == device)
            return this.program;

        if (this.device != device) variants.Clear();
        if (variants.Count == 0) Compiled.Add(this);
        this.device = device;

        string defines;
        lock (Keywords)
        {
            defines = string.Concat(Keywords.Union(own).Where(k => source.Contains(k)).Order().Select(k => $"#define {k}\n"));
            programChanges = keywordChanges;
            programKeywords = own;
        }

        if (!variants.TryGetValue(defines, out var program)) variants[defines] = program = Compile(device, defines);
        uniforms = program.Uniforms;
        return this.program = program;
    }

    /// <summary>
    /// Frees the compiler's tables. If the CPU draws, also frees the programs of shaders that weren't used for this long: each program
    /// takes a megabyte, and every screen adds some. They are recompiled when needed.
    /// </summary>
    public static void FreeUnused(TimeSpan since)
    {
        var device = Drawing.Device;
        if (compilerIsThere) device.ReleaseCompiler();
        compilerIsThere = false;

        if (!Engine.Platform.Facts.DrawsByProcessor) return;
        var now = Environment.TickCount64;
        Compiled.RemoveAll(shader =>
        {
            if (now - shader.lastUse < since.TotalMilliseconds) return false;

            if (shader.device == device)
                foreach (var program in shader.variants.Values)
                    if (program != broken) device.DeleteProgram(program);
            shader.variants.Clear();
            shader.program = null;
            return true;
        });
    }

    /// <summary>Compiles the shader now, so that the first frame in which it is used isn't delayed.</summary>
    public void Prepare() => GetProgram(Drawing.Device);

    /// <summary>Compiles the shader while the engine starts, on the thread that creates the device.</summary>
    public ShaderProgram Prepare(IGraphicsDevice device) => GetProgram(device);

    internal Vector4 GetInitial(int property)
    {
        foreach (var uniform in uniforms ?? GetProgram(Drawing.Device).Uniforms)
            if (uniform.Property == property && uniform.Initial.Length > 0) return uniform.Initial[0];
        return default;
    }

    ShaderProgram Compile(IGraphicsDevice device, string defines)
    {
        compilerIsThere = true;

        // A software driver allocates blocks of 32 KB, and fills only a small part of each. If the blocks are allocated separately from
        // the heap, only the filled parts take memory. While the engine starts, the heap is still new, and this isn't needed.
        var drawsByProcessor = Engine.IsRunning && MainThread.IsCurrent && Engine.Platform.Facts.DrawsByProcessor;
        if (drawsByProcessor)
        {
            SystemHeap.Trim();
            SystemHeap.KeepApart(32_000);
        }

        var compiled = device.Compile(
            $"#version 330 core\n#define VERTEX\n{defines}{source}", $"#version 330 core\n#define FRAGMENT\n{defines}{source}",
            out var log);
        // Only large blocks are allocated separately again. Otherwise, drawing would take a tenth longer.
        if (drawsByProcessor) SystemHeap.KeepApart();

        if (compiled != null) return compiled;
        var errors = Place().Replace(log, m => $"{files[int.Parse(m.Groups[1].Value)]}({m.Groups[2].Value})");
        EngineLog.Warning($"The shader {Name} is broken and shows magenta.\n{errors}");
        return Broken(device);
    }

    static ShaderProgram? broken;

    static ShaderProgram Broken(IGraphicsDevice device) => broken ??= device.Compile(
        "#version 330 core\nlayout(location = 0) in vec3 position; uniform mat4 _World, _ViewProjection;\n"
            + "void main() { gl_Position = _ViewProjection * (_World * vec4(position, 1)); }",
        "#version 330 core\nout vec4 color; void main() { color = vec4(1, 0, 1, 1); }", out _)!;

    /// <summary>Inserts the included files, and marks each line with its file's number, which the compiler's messages repeat.</summary>
    string Include(string name, string code, int depth)
    {
        var file = files.Count;
        files.Add(name + ".glsl");
        var text = new StringBuilder($"#line 1 {file}\n");

        var line = 0;
        foreach (var l in code.AsSpan().EnumerateLines())
        {
            line++;
            if (depth < 10 && l.StartsWith("#include"))
            {
                var other = l["#include".Length..].Trim().Trim('"').ToString();
                var bytes = Assets.ReadFile($"shaders/{other}");
                if (bytes == null) text.Append($"#error there is no file {other}\n");
                else text.Append(
                    Include(other.Replace(".glsl", ""), Encoding.UTF8.GetString(bytes), depth + 1)).Append($"#line {line + 1} {file}\n");
            }
            else text.Append(l).Append('\n');
        }

        return text.ToString();
    }

    [GeneratedRegex(@"^#pragma (queue|blend|cull|depth|keep) (\w+)", RegexOptions.Multiline)]
    private static partial Regex Pragma();

    // Matches the file and line in a compiler's message. Mesa writes 0:12(5), other drivers 0(12) or 0:12.
    [GeneratedRegex(@"\b(\d+)[:(](\d+)(?:\(\d+\)|\))?")]
    private static partial Regex Place();
}
