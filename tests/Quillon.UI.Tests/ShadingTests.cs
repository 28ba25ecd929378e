using Quillon.UI.Shading;
using Vantor;

namespace Quillon.UI.Tests;

public sealed class ShadingTests : EngineTest
{
    sealed class Defaults : IAssetFiles
    {
        public bool Has(string path) => path == "shaders/DefaultGlobalShaderDefines.txt";
        public byte[]? Read(string path) => Has(path) ? "Normals\n"u8.ToArray() : null;
    }

    [Fact]
    public void A_debug_view_is_on_from_the_start_where_the_content_names_one()
    {
        Defaults files = new();
        Assets.Add(files);
        GlobalShaderDefines.SetupDefault();
        Assets.Remove(files);
        Assert.Equal(GlobalShaderDefines.DebugMode.Normals, GlobalShaderDefines.Mode);
    }
}
