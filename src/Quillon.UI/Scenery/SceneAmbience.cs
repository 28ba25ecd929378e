namespace Quillon.UI.Scenery;

/// <summary>The ambient light for all lit materials, with colours for the sky, the horizon and the ground.</summary>
public static class SceneAmbience
{
    const string Keyword = "AMBIENT_GRADIENT";
    static readonly int skyId = Shader.Property("_AmbientSky"), horizonId = Shader.Property("_AmbientHorizon"),
        groundId = Shader.Property("_AmbientGround");

    public static void Set(Color sky, Color horizon, Color ground)
    {
        Shader.SetGlobal(skyId, (Vector4)sky);
        Shader.SetGlobal(horizonId, (Vector4)horizon);
        Shader.SetGlobal(groundId, (Vector4)ground);
        Shader.SetKeyword(Keyword, true);
    }
}
