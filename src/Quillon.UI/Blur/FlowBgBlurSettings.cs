namespace Quillon.UI.Blur;

public sealed class FlowBgBlurSettings
{
    [Authored] public int MaxBlurCount = 4;
    /// <summary>Keeps one picture for the next dialog; all others go with theirs.</summary>
    [Authored] public bool DisposeOfAdditionalBlurrers = true;
    /// <summary>Without one, that of the name.</summary>
    [Authored] public Shader? BlurShader;
    [Authored] public string BlurShaderName = "blur";
    [Authored] public string RadiusParameter = "_Radius";
    [Authored] public int BlurPasses = 3;
    [Authored] public float BlurRadius = 1.5f;
    /// <summary>The picture is this much smaller than the screen.</summary>
    [Authored] public int DivideResolutionBy = 4;

    internal Shader? FindShader() => BlurShader ? BlurShader : Assets.Load<Shader>(BlurShaderName);
}
