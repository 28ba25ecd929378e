/*
 * Fetches a Google Play grouping token for the signed-in session and passes it to the server, in a
 * chain of callbacks that the controller's Initialise starts. A signal asks the server for a
 * persona, a coroutine has the phone's library make a token for it and polls until that is done,
 * and a second signal sends the token. The two commands turn these signals into server requests,
 * so BindGooglePlayGrouping must have bound them before the controller dispatches. A missing
 * persona or token ends the chain with a warning, and nothing here tries again.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Online.Bridge;

namespace Kestrine.Game.Server;

/// <summary>
/// Sends the player's Google Play grouping token to the server. The phone's library creates the token for a persona that the server names.
/// </summary>
public sealed class GooglePlayGroupingClientController(
    Signal<GetGooglePlayGroupingPersona_Event> getGooglePlayGroupingPersonaDispatcher,
    Signal<SetGooglePlayGroupingToken_Event> setGooglePlayGroupingTokenDispatcher, ICoroutineRunner coroutineRunner, GameConfig gameConfig,
    Requirements requirements, FeatureFlags featureFlags)
{
    const string Channel = "GoogleGrouping", GroupingClass = "vav.odozizedozez.grouping.GroupingUtils";
    /// <summary>
    /// Both are in seconds. At these values the library is asked at most 20 times, from 0 to 9.5
    /// seconds after the start.
    /// </summary>
    const double PollInterval = 0.5, LongestWait = 10;

    public void Initialise()
    {
        if (!IsGooglePlayGroupingEnabled()) return;
        Logger.LogCh(Channel, "About to request the client token");
        getGooglePlayGroupingPersonaDispatcher.Dispatch(new(GetGooglePlayGroupingPersonaComplete));
    }

    /// <summary>
    /// Missing settings count as switched off, even when the feature flag is on, so the platform
    /// requirement is only checked when there are settings to read it from.
    /// </summary>
    public bool IsGooglePlayGroupingEnabled() => featureFlags.GooglePlayGroupingEnabled
        && gameConfig.GooglePlayGroupingSettings is { } settings && requirements.IsRequirementsMet(settings.supportedPlatformRequirement);

    public void GetGooglePlayGroupingPersonaComplete(GetGooglePlayGroupingPersona_Resp response)
    {
        if (string.IsNullOrEmpty(response?.persona))
        {
            Logger.WarnCh(Channel, "GetGooglePlayGroupingPersonaComplete return null/empty persona");
            return;
        }
        Logger.LogCh(Channel, "Persona received - about to request the google play token");
        // Polling takes several frames, so it runs as a coroutine. The token comes back through
        // the callback, since a coroutine can't return it.
        coroutineRunner.StartCoroutine(GetGooglePlayGroupingToken(response.persona, GetGooglePlayGroupingTokenComplete));
    }

    /// <summary>Requests a grouping token for the persona that the server has named. The callback gets null if there is none.</summary>
    public static IEnumerator GetGooglePlayGroupingToken(string persona, Action<string?> onComplete)
    {
        Logger.LogCh(Channel, "About to get google grouping token from the persona");
        var library = PlatformBridge.FindClass(GroupingClass);
        Logger.LogCh(Channel, "About to start fetching token");
        library?.Call("startFetchingToken", persona);

        // The loop asks before it waits, so a token that is ready at once costs no delay.
        for (var left = LongestWait; !library.Call<bool>("doneFetchingToken");)
        {
            Logger.LogCh(Channel, "No token yet, waiting");
            yield return new WaitSeconds(PollInterval);
            left -= PollInterval;
            // After the 20th wait, left is 10 - 20 * 0.5 = 0, and the loop gives up without asking
            // once more. Both numbers are exact in binary, so the countdown reaches zero without a
            // rounding error.
            if (left > 0) continue;

            Logger.LogCh(Channel, "Timeout getting the token");
            onComplete(null);
            yield break;
        }

        Logger.LogCh(Channel, "Done getting token");
        var error = library.Call<string>("getError");
        // The token is only read if the library reports no error. Otherwise it stays null, which
        // the callback treats like a blank one.
        var token = string.IsNullOrEmpty(error) ? library.Call<string>("getToken") : null;
        if (!string.IsNullOrEmpty(error)) Logger.LogCh(Channel, "Error getting token: " + error);
        else if (string.IsNullOrEmpty(token)) Logger.LogCh(Channel, "No error but google play grouping token is blank.");
        onComplete(token);
    }

    public void GetGooglePlayGroupingTokenComplete(string? token)
    {
        if (string.IsNullOrEmpty(token))
        {
            Logger.WarnCh(Channel, "GetGooglePlayGrouping Token return null/empty string");
            return;
        }
        Logger.LogCh(Channel, "Google play Token received - sending to server");
        setGooglePlayGroupingTokenDispatcher.Dispatch(new(token));
    }
}

sealed class GetGooglePlayGroupingPersona_Command
    : SignalCommsCommand<GetGooglePlayGroupingPersona_Event, GetGooglePlayGroupingPersona_Req, GetGooglePlayGroupingPersona_Resp>
{
    /// <summary>
    /// Kept from Execute until the response comes, because HandleResponse gets only the response
    /// and not the event that asked for it.
    /// </summary>
    Action<GetGooglePlayGroupingPersona_Resp>? callback;

    protected override RpcType RpcType => RpcType.GetGooglePlayGroupingPersona;

    public override void Execute(GetGooglePlayGroupingPersona_Event request)
    {
        callback = request.ResultCallback;
        SendRequest(new(gameConfig.Root));
    }

    /// <summary>
    /// The response is passed on unchecked, so the receiver must cope with an empty persona.
    /// </summary>
    protected override void HandleResponse(GetGooglePlayGroupingPersona_Resp response) => callback?.Invoke(response);
}

sealed class SetGooglePlayGroupingToken_Command
    : SignalCommsCommand<SetGooglePlayGroupingToken_Event, SetGooglePlayGroupingToken_Req, SetGooglePlayGroupingToken_Resp>
{
    protected override RpcType RpcType => RpcType.SetGooglePlayGroupingToken;
    public override void Execute(SetGooglePlayGroupingToken_Event request) => SendRequest(new(gameConfig.Root) { token = request.token });
    /// <summary>
    /// The chain ends here: nothing on the device depends on the server's answer.
    /// </summary>
    protected override void HandleResponse(SetGooglePlayGroupingToken_Resp response) { }
}

public static class GooglePlayGroupingServices
{
    public static void BindGooglePlayGrouping(this DiVantorContainer session)
    {
        session.BindCommand<Signal<GetGooglePlayGroupingPersona_Event>, GetGooglePlayGroupingPersona_Command,
            GetGooglePlayGroupingPersona_Event>();
        session.BindCommand<Signal<SetGooglePlayGroupingToken_Event>, SetGooglePlayGroupingToken_Command,
            SetGooglePlayGroupingToken_Event>();
        session.Bind<GooglePlayGroupingClientController>();
    }
}
