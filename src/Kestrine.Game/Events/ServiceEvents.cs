namespace Kestrine.Game.Events;

public readonly record struct AppAttributionUpdatedEvent(string Campaign, string Creative, string AdSet);
public readonly record struct TrackAppViewSessionEvent(string AppViewArea);
public readonly record struct NewsContentChanged;
