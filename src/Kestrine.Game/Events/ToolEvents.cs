namespace Kestrine.Game.Events;

public readonly record struct ReaperBeatmapChangedEvent(string MidiData);
public readonly record struct ReaperLoadTrackEvent(string TrackName);
