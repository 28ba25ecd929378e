/*
 * Fetches the developer token and shares it among its callers. The provider answers from its
 * stored token while that is valid. Otherwise it queues the callback and dispatches an event,
 * which the command handles by asking the game's server or, with a debug setting, a local one. The
 * answer returns through the event's callback, is stored, and goes to everyone in the queue.
 */
using System.Collections;
using System.Text;
using Kestrine.Game.Commands;
using Kestrine.Online;

namespace Kestrine.Screens.MusicKit;

/// <summary>Provides the game's own token for the music service. The server issues it for a limited time.</summary>
public sealed class MusicKitDeveloperTokenProvider(
    Signal<GetMusicKitDeveloperTokenEvent> getMusicKitDeveloperTokenDispatcher, IMorvicTime morvicTime)
{
    /// <summary>Seconds until a request counts as lost, and may be sent again.</summary>
    const double Patience = 25;

    readonly List<Action<MusicKitTokenData>> requestCompleteCallbacks = [];
    MusicKitTokenData? developerTokenData;
    double requestedAt = double.MinValue;

    public void RequestDeveloperToken(Action<MusicKitTokenData> onComplete)
    {
        // A valid token is handed over before this method returns, so callers must be ready for an
        // immediate callback. Reading Value relies on IsTokenValid being false for null.
        if (MusicKitUtils.IsTokenValid(developerTokenData, morvicTime.ExecutionTimestamp)) onComplete(developerTokenData!.Value);
        else RequestDeveloperTokenFromServer(onComplete);
    }

    public void RequestDeveloperTokenFromServer(Action<MusicKitTokenData> onComplete)
    {
        requestCompleteCallbacks.Add(onComplete);
        // A count of 1 means that nobody else is waiting, so the request is sent. With a request
        // sent at second 100, a caller at 110 only joins the queue, while one at 125 sends
        // another. Earlier callers stay queued and are served by whichever answer comes first.
        if (requestCompleteCallbacks.Count > 1 && Time.Unscaled < requestedAt + Patience) return;
        requestedAt = Time.Unscaled;
        getMusicKitDeveloperTokenDispatcher.Dispatch(new(GetMusicKitDeveloperTokenComplete));
    }

    void GetMusicKitDeveloperTokenComplete(GetMusicKitDeveloperToken_Resp answer)
    {
        MusicKitTokenData token = new(answer.developerToken, answer.expiry);
        developerTokenData = token;
        // The queue is copied and emptied before any callback runs, because a callback may ask for
        // a token again and so add to the list. The token is already stored by then, so such a
        // call can use it.
        Action<MusicKitTokenData>[] waiting = [.. requestCompleteCallbacks];
        requestCompleteCallbacks.Clear();
        foreach (var callback in waiting) callback(token);
    }
}

public sealed class GetMusicKitDeveloperToken_Command
    : SignalCommsCommand<GetMusicKitDeveloperTokenEvent, GetMusicKitDeveloperToken_Req, GetMusicKitDeveloperToken_Resp>
{
    /// <summary>A local server from which developers can get tokens other than the game's own.</summary>
    const string LocalServer = "http://127.0.0.1:1337/developertoken";

    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;

    Action<GetMusicKitDeveloperToken_Resp>? callback;

    protected override RpcType RpcType => RpcType.GetMusicKitDeveloperToken;

    public override void Execute(GetMusicKitDeveloperTokenEvent request)
    {
        // Kept in a field because the server's answer arrives later, in HandleResponse. It is set
        // before the branch since both ways of getting a token end by calling it.
        callback = request.ResultCallback;
        if (deviceSettings.Developer.Debug_MusicKitLocalDeveloperTokenServerLocal.Value)
            coroutineRunner.StartCoroutine(GetDeveloperTokenFromLocalServer());
        else SendRequest(new(gameConfig.Root) { bundleId = AppConfig.AppBundleId });
    }

    protected override void HandleResponse(GetMusicKitDeveloperToken_Resp response) => callback?.Invoke(response);

    IEnumerator GetDeveloperTokenFromLocalServer()
    {
        // The loop below waits without blocking, and Result is read only once the task has
        // completed.
        var sent = Web.Send(HttpMethod.Get, LocalServer, TimeSpan.FromSeconds(10));
        while (!sent.IsCompleted) yield return null;
        Logger.LogCh(MusicKitLog.Channel, "GetDeveloperTokenFromLocalServer: ", sent.Result.IsOk ? "answered" : sent.Result.Error);
        // The body is used as the token itself and carries no expiry, so ten minutes are granted
        // on the same clock that RequestDeveloperToken checks against.
        callback?.Invoke(new(gameConfig.Root)
        {
            developerToken = Encoding.UTF8.GetString(sent.Result.Body), expiry = morvicTime.ExecutionTimestamp.AddMinutes(10),
        });
    }
}
