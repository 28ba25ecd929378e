using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>A surface in a song's colours, which change slowly into the next one's.</summary>
public sealed class SongBackgroundElement : UIElement
{
    [Authored] GradientCore gradientCore = null!;
    [Authored] float animationTime = 0.4f;
    /// <summary>Before the first song, and after the last.</summary>
    [Authored] Gradient? defaultGradient = null;

    protected override void OnCreated() => ResetState();

    public void ResetState()
    {
        if (defaultGradient != null) Setup(defaultGradient);
    }

    public void Setup(Gradient gradient)
    {
        Tweens.KillAll(this);
        gradientCore.Gradient = gradient;
    }

    /// <param name="duration">In seconds; otherwise its own.</param>
    public void Setup(SongTemplate? song, bool animate, float? duration = null)
    {
        Tweens.KillAll(this);
        var to = song.GetColorGradient();
        var from = gradientCore.Gradient ?? to;
        if (animate && Object.ActiveInHierarchy)
            Tweens.To(
                static () => 0f, along => gradientCore.Gradient = GradientExtensions.Lerp(from, to, along), 1,
                duration ?? animationTime).SetOwner(this);
        else gradientCore.Gradient = to;
    }
}
