namespace Kestrine.Game.Play.Atmosphere;

/// <summary>What a judgement lights its lane and writes its word in.</summary>
public sealed class RhythmGameColours
{
    readonly ScoreTypeDictionary<Color> laneColoursByScore = new(), feedbackTextColoursByScore = new();

    public RhythmGameColours(GameConfig gameConfig, [Inject(Optional = true)] IPlayerPresentation? player)
    {
        TopOfFunnelConfigTemplate config = gameConfig.TopOfFunnelConfig;
        foreach (FeedbackColourByScoreType row in player is { AccuracyModeEnabled: true } ? config.FeedbackColoursByScoreTypePerfectAlternative : config.FeedbackColoursByScoreType)
        {
            if (row.Colours == null) continue;
            laneColoursByScore.Add(row.ScoreType, ColourUtils.ToColour(row.Colours.LaneFeedbackColour));
            feedbackTextColoursByScore.Add(row.ScoreType, ColourUtils.ToColour(row.Colours.FeedbackTextColour));
        }
    }

    public Color GetLaneColourForScore(ScoreType scoreType) => laneColoursByScore.TryGetValue(scoreType, out Color colour) ? colour : Color.White;
    public Color GetFeedbackTextColourForScore(ScoreType scoreType) => feedbackTextColoursByScore.TryGetValue(scoreType, out Color colour) ? colour : Color.White;
}

/// <summary>How the player likes judgements to be shown.</summary>
public interface IPlayerPresentation
{
    /// <summary>The best judgement stands out from the second best.</summary>
    bool AccuracyModeEnabled { get; }
    /// <summary>Words say early and late.</summary>
    bool AccuracyTextEnabled { get; }
}
