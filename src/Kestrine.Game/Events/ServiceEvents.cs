namespace Kestrine.Game.Events;

public readonly record struct TrackAppViewSessionEvent(string AppViewArea);
public readonly record struct NewsContentChanged;
