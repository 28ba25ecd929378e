namespace Quillon.Framework.Events;

public static class EventBusExtensions
{
    /// <summary>For parts that work without a bus, too.</summary>
    public static void TryFire<T>(this IEventBus? bus, T event_) => bus?.Fire(event_);
}
