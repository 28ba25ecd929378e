namespace Kestrine.Game.Events;

public readonly record struct StartupSession_Event;
public readonly record struct ContinueWithSession_Event;
public readonly record struct InitialiseVideoAdsWithoutConsentEvent(Action OnComplete);
public readonly record struct SessionFinished_Event;
public readonly record struct RestartForHYIDChange_Event;
public readonly record struct DeleteAccount_Event;
public readonly record struct ExitingGameEvent;
public readonly record struct ContextEnabledEvent;
public readonly record struct ContextDisabledEvent;
