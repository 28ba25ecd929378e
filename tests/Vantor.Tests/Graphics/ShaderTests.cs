using Vantor.Graphics;

namespace Vantor.Tests.Graphics;

public sealed class ShaderTests : DrawingTest
{
    const string Text = """
        #include "common.glsl"
        #ifdef VERTEX
        void main() { gl_Position = _ViewProjection * (_World * vec4(position, 1)); }
        #else
        void main() {
        #ifdef WARM
            result = vec4(1, 0, 0, 1);
        #else
            result = vec4(0, 0, 1, 1);
        #endif
        }
        #endif
        """;

    [Fact]
    public void A_broken_shader_is_drawn_in_magenta_and_its_line_is_logged()
    {
        AddSquare(default, 20, Color.White, new(new Shader("wrong", Text.Replace("vec4(0, 0, 1, 1)", "vec4(0, 0, nothing)"))));
        Assert.Equal("FF00FF", ColorAt(0, 0));
        Assert.Contains(Logged, e => e.Kind == LogKind.Warning && e.Message.Contains("wrong.glsl(9)"));
    }

    [Fact]
    public void A_keyword_selects_the_variant_of_a_shader()
    {
        AddSquare(default, 20, Color.White, new(new Shader("warmth", Text)));
        Assert.Equal("0000FF", ColorAt(0, 0));
        Shader.SetKeyword("WARM", true);
        Assert.Equal("FF0000", ColorAt(0, 0));
        Shader.SetKeyword("WARM", false);
        Assert.Equal("0000FF", ColorAt(0, 0));
    }

    [Fact]
    public void The_keywords_of_a_material_do_not_affect_other_materials()
    {
        Shader shader = new("warmth", Text);
        Material plain = new(shader), warm = new(shader) { Keywords = ["WARM"] };
        AddSquare(default, 20, Color.White, plain);
        Assert.Equal("0000FF", ColorAt(0, 0));
        var square = AddSquare(new(0, 0, -1), 20, Color.White, warm);
        Assert.Equal("FF0000", ColorAt(0, 0));
        square.Object.Active = false;
        Assert.Equal("0000FF", ColorAt(0, 0));
    }

    [Fact]
    public void A_material_without_a_value_uses_the_default_of_its_shader()
    {
        var heat = Shader.Property("_Heat");
        var text = Text.Replace(
            "#ifdef VERTEX", "uniform float _Heat = 0.5;\n#ifdef VERTEX").Replace("vec4(0, 0, 1, 1)", "vec4(0, 0, _Heat, 1)");
        var material = new Material(new Shader("heat", text));
        Assert.Equal(0.5f, material.GetValue(heat).X);
        material.Properties.Set(heat, 2);
        Assert.Equal(2, material.GetValue(heat).X);
    }

    [Fact]
    public void Freed_shader_programs_are_compiled_again_when_needed()
    {
        AddSquare(default, 20, Color.White, new(new Shader("brief", Text)));
        Assert.Equal("0000FF", ColorAt(0, 0));
        Shader.FreeUnused(TimeSpan.Zero);
        Assert.Equal("0000FF", ColorAt(0, 0));
    }

    [Fact]
    public void Every_shipped_shader_compiles()
    {
        var files = Directory.GetFiles(Path.Combine(Assets.ContentFolder, "shaders"), "*.glsl");
        var texts = string.Concat(files.Select(File.ReadAllText));
        foreach (var file in files)
        {
            // A file that other shaders include isn't a whole shader.
            if (!texts.Contains($"#include \"{Path.GetFileName(file)}\""))
                Assets.Load<Shader>(Path.GetFileNameWithoutExtension(file))!.Prepare();
        }
        Assert.DoesNotContain(Logged, e => e.Kind == LogKind.Warning);
    }
}
