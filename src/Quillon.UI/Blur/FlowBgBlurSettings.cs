namespace Quillon.UI.Blur;

public sealed class FlowBgBlurSettings
{
    [Authored] public int MaxBlurCount = 4;
    /// <summary>Whether only one blurred picture is kept for later dialogs. Others are destroyed when their dialog closes.</summary>
    [Authored] public bool DisposeOfAdditionalBlurrers = true;
    /// <summary>The shader for the blur. If it is null, <see cref="BlurShaderName"/> is loaded.</summary>
    [Authored] public Shader? BlurShader;
    [Authored] public string BlurShaderName = "blur";
    [Authored] public string RadiusParameter = "_Radius";
    [Authored] public int BlurPasses = 3;
    [Authored] public float BlurRadius = 1.5f;
    /// <summary>The factor by which the picture is smaller than the screen.</summary>
    [Authored] public int DivideResolutionBy = 4;

    internal Shader? FindShader() => BlurShader ? BlurShader : Assets.Load<Shader>(BlurShaderName);
}
