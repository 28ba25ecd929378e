namespace Kestrine.Play.Stage;

/// <summary>
/// Triggers the impacts that a chart has requested since the last frame. If there are more of them than this device can show, only the most
/// important ones are triggered.
/// </summary>
public sealed class VisualImpactQueue
{
    /// <summary>The rank of impacts that aren't in the list of priorities. They count as the most important.</summary>
    const int UnlistedRank = -1_000_000;

    readonly Dictionary<uint, VisualizerActionTrigger> triggers = [];
    readonly Dictionary<uint, int> ranks = [];
    readonly List<BeatmapVisualImpactTemplate> queuedImpacts = new(20);
    readonly Comparison<BeatmapVisualImpactTemplate> byRank;
    readonly KestrineFeatureScaling featureScaling;

    public VisualImpactQueue(BeatmapVisualImpactTemplate[] priorities, KestrineFeatureScaling featureScaling)
    {
        this.featureScaling = featureScaling;
        foreach (var impact in priorities.OfType<BeatmapVisualImpactTemplate>()) ranks.TryAdd(impact.id, ranks.Count);
        byRank = (a, b) => ranks.GetValueOrDefault(a.id, UnlistedRank).CompareTo(ranks.GetValueOrDefault(b.id, UnlistedRank));
    }

    public void Connect(uint impactId, VisualizerActionTrigger trigger) => triggers.Add(impactId, trigger);

    public void Add(BeatmapVisualImpactBeatTemplate beat)
    {
        if (!featureScaling.WhizzbangsEnabled) return;
        foreach (var impact in beat.Impacts)
            // Charts are downloaded separately from the configuration, and may contain impacts that are missing in the configuration.
            if (impact != null && triggers.ContainsKey(impact.id))
                queuedImpacts.Add(
                    featureScaling.WhizzbangLevel == Scaling_WhizzbangLevel.Low ? impact.lowLodAlternative ?? impact : impact);
    }

    public void Fire()
    {
        if (queuedImpacts.Count == 0) return;
        var most = featureScaling.MaxWhizzBangsPerFrame;
        if (queuedImpacts.Count > most)
        {
            queuedImpacts.Sort(byRank);
            queuedImpacts.RemoveRange(most, queuedImpacts.Count - most);
        }
        foreach (var impact in queuedImpacts)
            if (triggers.TryGetValue(impact.id, out var trigger)) trigger.TriggerActions();
        queuedImpacts.Clear();
    }
}
