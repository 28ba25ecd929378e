namespace Quillon.Framework.Events;

public static class EventBusExtensions
{
    /// <summary>Fires the event if there is a bus.</summary>
    public static void TryFire<T>(this IEventBus? bus, T event_) => bus?.Fire(event_);
}
