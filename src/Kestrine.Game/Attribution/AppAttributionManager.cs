using System.Text;

namespace Kestrine.Game.Attribution;

/// <summary>Collects data about how the player came to the game. The data may arrive before the player has signed in.</summary>
public sealed class AppAttributionManager(
    Signal<AppAttributionEvent> appAttributionEventSignal, Signal<AppAttributionReceivedEvent> appAttributionReceivedDispatcher)
    : IDiDestroyedHandler
{
    /// <summary>The data that hasn't been processed yet, the oldest first.</summary>
    public List<AppAttributionData> AppAttributionDataEntries { get; } = [];

    [Inject]
    void Listen() => appAttributionEventSignal.Add(OnAppAttributionEvent);

    public void OnDiDestroyed() => appAttributionEventSignal.Remove(OnAppAttributionEvent);

    void OnAppAttributionEvent(AppAttributionEvent told)
    {
        if (AppAttributionData.CreateFromDeepLinkEvent(told.Source, told.Data) is not { } data) return;
        AppAttributionDataEntries.Add(data);
        appAttributionReceivedDispatcher.Dispatch(new(data));
    }

    public override string ToString()
    {
        StringBuilder text = new($"[AppAttributionManager Entries:{AppAttributionDataEntries.Count}]\n");
        for (var i = 0; i < AppAttributionDataEntries.Count; i++)
            text.Append(i).Append(": ").Append(AppAttributionDataEntries[i]).Append('\n');
        return text.ToString();
    }
}
