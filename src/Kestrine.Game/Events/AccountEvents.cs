namespace Kestrine.Game.Events;

public readonly record struct AttemptFacebookLoginEvent(Action<bool>? ResultCallback);
/// <param name="SilentMode">Whether to leave the list of friends unchanged.</param>
public readonly record struct DisconnectFacebookEvent(Action? OnComplete, bool SilentMode);
public readonly record struct EnsureNoFacebookFriends_Event;
public readonly record struct FacebookLoginChangedEvent(bool LoggedIn);
public readonly record struct FacebookFriendsLoaded(int FacebookFriendsCount);
public readonly record struct HYIDLoginChangedEvent(bool LoggedIn);
public readonly record struct GetGooglePlayGroupingPersona_Event(Action<GetGooglePlayGroupingPersona_Resp> ResultCallback);
public readonly record struct SetGooglePlayGroupingToken_Event(string token);
public readonly record struct PlayerSupportMessageUpdateEvent;
