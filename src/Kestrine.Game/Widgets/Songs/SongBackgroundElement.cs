using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>A background in a song's colours, which slowly change into those of the next song.</summary>
public sealed class SongBackgroundElement : UIElement
{
    [Authored] GradientCore? gradientCore = null;
    [Authored] GradientCore? circleGradientCore = null;
    /// <summary>Another graphic that is tinted in the background's colours, from top to bottom.</summary>
    [Authored] GradientExtension? tinted = null;
    /// <summary>
    /// How strongly <see cref="tinted"/> is coloured: 0 leaves it white, 1 gives it the background's full colours. A graphic in front of
    /// the background needs a low value to be visible.
    /// </summary>
    [Authored] float tintStrength = 1;
    [Authored] float animationTime = 0.4f;
    /// <summary>The colours while there is no song.</summary>
    [Authored] Gradient? defaultGradient = null;

    Tween? blend;
    SongTemplate? blendedSong;

    public Gradient? CurrentGradient
    {
        get => gradientCore ? gradientCore.Gradient : field;
        private set;
    }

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

    /// <param name="duration">In seconds. Null for <see cref="animationTime"/>.</param>
    public void Setup(SongTemplate? song, bool animate, float? duration = null)
    {
        if (!animate)
        {
            Setup(song.GetColorGradient());
            return;
        }
        if (blend is { IsDone: false } && song == blendedSong) return;
        AnimateGradients(song.GetColorGradient(), duration ?? animationTime);
        blendedSong = song;
    }

    /// <summary>Shows the colours of a song that the player scrolls past. If it has none, those of the last song stay.</summary>
    /// <param name="duration">In seconds.</param>
    public void Follow(SongTemplate? song, bool instant, float duration)
    {
        if (song?.ColorGradient != null) Setup(song, !instant, duration);
    }

    /// <summary>
    /// Blends into other colours. If another blend is still running, the colours change immediately, to keep up with a player who scrolls
    /// quickly.
    /// </summary>
    public void AnimateGradients(Gradient to, float duration)
    {
        var isBlending = blend is { IsDone: false };
        Tweens.KillAll(this);
        blendedSong = null;
        var from = CurrentGradient ?? to;
        if (isBlending || !Object.ActiveInHierarchy) Show(to);
        else blend = GradientExtensions.Blend(from, to, duration, Show).SetOwner(this);
    }

    void Show(Gradient colours)
    {
        CurrentGradient = colours;
        if (gradientCore) gradientCore.Gradient = colours;
        if (circleGradientCore) circleGradientCore.Gradient = colours;
        if (!tinted) return;
        var top = Tint(0);
        var bottom = Tint(1);
        tinted.SetColours(top, top, bottom, bottom);

        Color Tint(float place) => Color.Lerp(Color.White, colours.Evaluate(place), tintStrength);
    }
}
