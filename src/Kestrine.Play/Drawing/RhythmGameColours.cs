/*
 * Copies the configured colours into two dictionaries in the constructor, from which the two
 * getters then read. An entry goes into both dictionaries or neither, so they have the same keys.
 * A score type without an entry gives white.
 */
namespace Kestrine.Play.Drawing;

/// <summary>
/// The colours of lanes and words for each judgement. If the player has chosen strict timing, different colours are used.
/// </summary>
public sealed class RhythmGameColours
{
    readonly Dictionary<ScoreType, Color> laneColoursByScore = [], feedbackTextColoursByScore = [];

    public RhythmGameColours(GameConfig gameConfig, [Inject(Optional = true)] UserPlayerCustomisations? player)
    {
        var config = gameConfig.TopOfFunnelConfig;
        foreach (var entry in player is { AccuracyModeEnabled: true }
            ? config.FeedbackColoursByScoreTypePerfectAlternative : config.FeedbackColoursByScoreType)
        {
            // An entry without colours is skipped before TryAdd, so it doesn't keep a later entry
            // for the same score type out.
            if (entry.Colours is not { } colours) continue;
            if (!laneColoursByScore.TryAdd(entry.ScoreType, ColourUtils.ToColour(colours.LaneFeedbackColour)))
            {
                Logger.WarnCh("Game", "More than one feedback colour for", entry.ScoreType, "- the first one counts");
                continue;
            }
            // Add can't meet a duplicate key here, since TryAdd has already turned it away.
            feedbackTextColoursByScore.Add(entry.ScoreType, ColourUtils.ToColour(colours.FeedbackTextColour));
        }
    }

    public Color GetLaneColourForScore(ScoreType scoreType) => laneColoursByScore.GetValueOrDefault(scoreType, Color.White);
    public Color GetFeedbackTextColourForScore(ScoreType scoreType) => feedbackTextColoursByScore.GetValueOrDefault(scoreType, Color.White);
}
