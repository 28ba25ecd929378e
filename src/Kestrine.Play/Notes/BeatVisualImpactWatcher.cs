namespace Kestrine.Play.Notes;

public interface IBeatmapVisualImpactListener
{
    void VisualImpactOccurred(BeatmapVisualImpactBeatTemplate impact);
}

/// <summary>Notifies its listeners of each visual impact of a chart when the song reaches the impact's beat.</summary>
public sealed class BeatVisualImpactWatcher(KestrineFeatureScaling featureScaling)
{
    readonly ListenerList<IBeatmapVisualImpactListener> listeners = new(10);
    BeatmapInstance? beatmapInstance;
    int nextVisualImpactIndex;

    public void Setup(BeatmapInstance beatmapInstance)
    {
        this.beatmapInstance = beatmapInstance;
        // This looks up the impacts' references now, since it would take too long in the middle of a song.
        foreach (var impact in beatmapInstance.VisualImpacts) _ = impact.Impacts;
        Reset();
    }

    public void Reset() => nextVisualImpactIndex = 0;

    public void AddListener(IBeatmapVisualImpactListener? listener) => listeners.Add(listener);

    public void RemoveListener(IBeatmapVisualImpactListener? listener) => listeners.Remove(listener);

    public void Update(float beatIndex)
    {
        if (!featureScaling.WhizzbangsEnabled) return;
        while (GetNextUpTo(beatIndex) is { } impact)
        {
            foreach (var listener in listeners) listener.VisualImpactOccurred(impact);
            nextVisualImpactIndex++;
        }
    }

    /// <summary>Skips the impacts up to this beat without notifying the listeners.</summary>
    public void SkipTo(float beatIndex)
    {
        nextVisualImpactIndex = 0;
        while (GetNextUpTo(beatIndex) != null) nextVisualImpactIndex++;
    }

    BeatmapVisualImpactBeatTemplate? GetNextUpTo(float beatIndex) =>
        beatmapInstance?.BeatmapTemplate != null && nextVisualImpactIndex < beatmapInstance.VisualImpacts.Count
        && beatmapInstance.VisualImpacts[nextVisualImpactIndex] is var next && beatIndex >= next.BeatIndex ? next : null;
}
