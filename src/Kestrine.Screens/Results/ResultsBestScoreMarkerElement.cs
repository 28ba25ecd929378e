namespace Kestrine.Screens.Results;

/// <summary>A mark on the results' ring, at the player's best score before this play.</summary>
public sealed class ResultsBestScoreMarkerElement : UIElement, iResultsScoreRadialProgressElement
{
    [Authored] TamberText[] scoreLabels = [];
    /// <summary>Its states "Left" and "Right" tell on which half of the ring the mark stands, and so where its label has room.</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] FlowMotion? reachedAni = null;

    public void Setup(bool left, int score)
    {
        if (reachedAni) reachedAni.RestoreToOriginalState();
        // A second number so near the score means nothing without its name.
        foreach (var label in scoreLabels) label.SetLoc(TamberLang.GetTranslator("results-earlier-best").Bind("score", score));
        if (!state) return;
        state.Setup();
        state["Left"] = left;
        state["Right"] = !left;
    }

    /// <summary>
    /// Places the label on the side of the mark that lies towards the ring's middle. If an opponent is there, it changes sides if it can,
    /// and is hidden otherwise.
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

    // Part of the ring's template, which sets it up again instead of destroying it.
    void iResultsScoreRadialProgressElement.Destroy() { }
}

/// <summary>Shows the score that the next grade requires.</summary>
public sealed class ResultsNextScoreRequiredElement : UIElement
{
    [Inject] readonly GradingSystem gradingSystem = null!;

    [Authored] TamberText? scoreLabel = null;
    [Authored] Vector2 placeOverBadge, placeBesideBadge;

    /// <summary>
    /// Places the label on the badge's far side, since it couldn't be read on the ring's light: over or under the badge or, at the top,
    /// where the artist's name is near, beside it.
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
