using System.Text;
using Kestrine.Game.Attribution;

namespace Kestrine.Screens.DeepLinks;

public readonly record struct DeepLinkReceivedEvent(AppAttributionData AppAttributionData);

/// <summary>Stores the links that the attribution library reports, even before the player has signed in.</summary>
public sealed class DeepLinkManager(
    Signal<AppAttributionEvent> appAttributionEventSignal, Signal<DeepLinkReceivedEvent> deepLinkReceivedDispatcher) : IDiDestroyedHandler
{
    /// <summary>Links that haven't been handled yet, the oldest first. Their handler removes them.</summary>
    public List<AppAttributionData> DeepLinkDataEntries { get; } = [];

    [Inject]
    void OnInject() => appAttributionEventSignal.Add(OnDeepLinkEvent);

    public void OnDiDestroyed() => appAttributionEventSignal.Remove(OnDeepLinkEvent);

    void OnDeepLinkEvent(AppAttributionEvent told)
    {
        if (AppAttributionData.CreateFromDeepLinkEvent(told.Source, told.Data) is not { } data) return;
        DeepLinkDataEntries.Add(data);
        deepLinkReceivedDispatcher.Dispatch(new(data));
    }

    public override string ToString()
    {
        StringBuilder text = new($"[DeepLinkManager Entries:{DeepLinkDataEntries.Count}]\n");
        for (var i = 0; i < DeepLinkDataEntries.Count; i++) text.Append(i).Append(": ").Append(DeepLinkDataEntries[i]).Append('\n');
        return text.ToString();
    }
}
