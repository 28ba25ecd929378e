namespace Kestrine.Screens.Results;

/// <summary>Marks the player's previous best score on the ring of the results.</summary>
public sealed class ResultsBestScoreMarkerElement : UIElement, iResultsScoreRadialProgressElement
{
    [Authored] TamberText[] scoreLabels = [];
    /// <summary>
    /// Has the states "Left" and "Right" for the half of the ring where the mark is. They move the label to the side that has room for it.
    /// </summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] FlowMotion? reachedAni = null;

    public void Setup(bool left, int score)
    {
        if (reachedAni) reachedAni.RestoreToOriginalState();
        // The label also says that this is the earlier best. A number alone, so close to the new score, would be confusing.
        foreach (var label in scoreLabels) label.SetLoc(TamberLang.GetTranslator("results-earlier-best").Bind("score", score));
        if (!state) return;
        state.Setup();
        state["Left"] = left;
        state["Right"] = !left;
    }

    /// <summary>
    /// Places the label above or below the mark, whichever is closer to the ring's centre. If an opponent is in the way, tries the other
    /// side. If there is no room there either, hides the label.
    /// </summary>
    public void KeepClearOf(ResultsScoreRadialElement ring)
    {
        foreach (var label in scoreLabels)
        {
            var place = label.Rect.AnchoredPosition;
            var inner = MathF.CopySign(place.Y, -Rect.AnchoredPosition.Y);
            label.Object.Active = TryPlaceAt(inner) || ring.IsWideAt(Rect.AnchoredPosition.Y - inner) && TryPlaceAt(-inner);

            bool TryPlaceAt(float y)
            {
                label.Rect.AnchoredPosition = place with { Y = y };
                ring.KeepInside(Rect, label.Rect);
                return ring.HasNobodyAt(Rect.AnchoredPosition + label.Rect.AnchoredPosition, label.Rect.Area.Size);
            }
        }
    }

    public void ProgressHit()
    {
        if (reachedAni) reachedAni.PlayFromStart();
    }

    // This element is part of the ring's template, so the ring reuses it instead of destroying it.
    void iResultsScoreRadialProgressElement.Destroy() { }
}

/// <summary>Shows the score that the next grade requires.</summary>
public sealed class ResultsNextScoreRequiredElement : UIElement
{
    [Inject] readonly GradingSystem gradingSystem = null!;

    [Authored] TamberText? scoreLabel = null;
    [Authored] Vector2 placeOverBadge, placeBesideBadge;

    /// <summary>
    /// Places the label on the outer side of the badge, since the ring's light would make it unreadable. Near the top, where the artist's
    /// name is, the label is beside the badge; elsewhere, it is above or below the badge.
    /// </summary>
    public void KeepClearOfRing()
    {
        if (!scoreLabel) return;
        var badge = Rect.AnchoredPosition;
        scoreLabel.Rect.AnchoredPosition = Vector2.CopySign(badge.Y > MathF.Abs(badge.X) ? placeBesideBadge : placeOverBadge, badge);
    }

    public void SetupForScore(int score) => UIUtils.TrySetLoc(scoreLabel, score);

    public void SetupForGrade(Grade grade, SongDifficulty? difficulty) =>
        SetupForScore(gradingSystem.GetRequiredScoreForGrade(grade, difficulty).absoluteScore);
}
