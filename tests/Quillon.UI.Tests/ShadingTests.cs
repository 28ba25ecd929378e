using Quillon.UI.Shading;
using Vantor;
using Vantor.Templates;

namespace Quillon.UI.Tests;

public sealed class ShadingTests : EngineTest
{
    sealed class Defaults : IAssetFiles
    {
        public bool Has(string path) => path == "shaders/DefaultGlobalShaderDefines.txt";
        public byte[]? Read(string path) => Has(path) ? "Normals\n"u8.ToArray() : null;
    }

    [Fact]
    public void The_initial_debug_mode_of_shaders_is_read_from_the_content()
    {
        Defaults files = new();
        Assets.Add(files);
        GlobalShaderDefines.SetupDefault();
        Assets.Remove(files);
        Assert.Equal(GlobalShaderDefines.DebugMode.Normals, GlobalShaderDefines.Mode);
    }

    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 1)]
    public void A_second_colour_correction_is_removed_if_a_scene_allows_only_one(bool onePerScene, int staying)
    {
        var template = Template.Parse("test", $"""<Template id="test"><ShaderColorCorrection onePerScene="{onePerScene}"/></Template>""");
        var first = template.Instantiate();
        template.Instantiate();
        Frames(1);
        Assert.Equal((true, staying), (first != null, SceneObject.FindAll<ShaderColorCorrection>().Length));
    }
}
