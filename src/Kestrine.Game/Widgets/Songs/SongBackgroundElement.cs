using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>A surface in a song's colours, which change slowly into the next one's.</summary>
public sealed class SongBackgroundElement : UIElement
{
    [Authored] GradientCore gradientCore = null!;
    [Authored] GradientCore? circleGradientCore = null;
    /// <summary>What else takes on the colours, from top to bottom.</summary>
    [Authored] GradientExtension? tinted = null;
    /// <summary>How far that is from white: what must be seen in front of the colours is brighter than they are.</summary>
    [Authored] float tintStrength = 1;
    [Authored] float animationTime = 0.4f;
    /// <summary>Before the first song, and after the last.</summary>
    [Authored] Gradient? defaultGradient = null;

    Tween? blend;
    SongTemplate? blendedSong;

    protected override void OnCreated() => ResetState();

    public void ResetState()
    {
        if (defaultGradient != null) Setup(defaultGradient);
    }

    public void Setup(Gradient gradient)
    {
        Tweens.KillAll(this);
        Show(gradient);
    }

    /// <summary>Colours that come while others still blend in are there at once: they follow whoever hurries through songs.</summary>
    /// <param name="duration">In seconds; otherwise its own.</param>
    public void Setup(SongTemplate? song, bool animate, float? duration = null)
    {
        var isBlending = blend is { IsDone: false };
        if (isBlending && animate && song == blendedSong) return;
        Tweens.KillAll(this);
        var to = song.GetColorGradient();
        var from = gradientCore.Gradient ?? to;
        if (isBlending || !animate || !Object.ActiveInHierarchy)
        {
            Show(to);
            return;
        }
        blendedSong = song;
        blend = Tweens.To(
            static () => 0f, along => Show(GradientExtensions.Lerp(from, to, along)), 1, duration ?? animationTime).SetOwner(this);
    }

    void Show(Gradient colours)
    {
        gradientCore.Gradient = colours;
        if (circleGradientCore) circleGradientCore.Gradient = colours;
        if (!tinted) return;
        var (top, bottom) = (Tint(0), Tint(1));
        tinted.SetColours(top, top, bottom, bottom);

        Color Tint(float place) => Color.Lerp(Color.White, colours.Evaluate(place), tintStrength);
    }
}
