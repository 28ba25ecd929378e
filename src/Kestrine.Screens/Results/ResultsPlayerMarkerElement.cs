using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Players;

namespace Kestrine.Screens.Results;

/// <summary>Marks a player's score on the ring of the results. The mark is animated when the ring's fill passes it.</summary>
public sealed class ResultsPlayerMarkerElement : UIElement, iResultsScoreRadialProgressElement
{
    [Authored] ProfileElement? profileElement = null;
    [Authored] TamberText? scoreLabel = null;
    [Authored] FlowMotion? reachedAni = null;
    [Authored] float distanceFromCenter = 280;

    public float DistanceFromCenter => distanceFromCenter;

    public void Setup(SocialPlayer player, int score)
    {
        if (profileElement) profileElement.Setup(player);
        if (scoreLabel) scoreLabel.SetLoc(score);
    }

    /// <summary>Places the score on the side of the mark that faces the ring's centre, and keeps the score inside the ring.</summary>
    public void KeepClearOf(ResultsScoreRadialElement ring)
    {
        if (!scoreLabel) return;
        var place = scoreLabel.Rect.AnchoredPosition;
        scoreLabel.Rect.AnchoredPosition = place with { Y = MathF.CopySign(place.Y, -Rect.AnchoredPosition.Y) };
        ring.KeepInside(Rect, scoreLabel.Rect);
    }

    /// <summary>Whether the picture or the score overlaps an area of the ring. The area is given by its centre and its size.</summary>
    public bool Covers(Vector2 middle, Vector2 size)
    {
        var here = Rect.AnchoredPosition;
        return Reaches(here, Rect) || scoreLabel && Reaches(here + scoreLabel.Rect.AnchoredPosition, scoreLabel.Rect);

        bool Reaches(Vector2 at, UIRect part)
        {
            var apart = 2 * Vector2.Abs(at - middle);
            return apart.X < part.Width + size.X && apart.Y < part.Height + size.Y;
        }
    }

    public void ProgressHit()
    {
        if (reachedAni) reachedAni.PlayFromStart();
    }

    // This element is part of the ring's template, so the ring reuses it instead of destroying it.
    void iResultsScoreRadialProgressElement.Destroy() { }
}
