namespace Kestrine.Online.Reminders;

/// <summary>Picks the template that the player has seen least, among those for their test group.</summary>
public sealed class PlatformNotificationSelector(string abTest) : IPlatformNotificationSelector
{
    public string ABTest { get; set; } = abTest;

    public PlatformNotificationTemplate? Pick(INotificationStorage storage, PlatformNotificationSchedule schedule) =>
        ValidTemplates(storage, schedule).FirstOrDefault();

    IEnumerable<PlatformNotificationTemplate> ValidTemplates(INotificationStorage storage, PlatformNotificationSchedule schedule)
    {
        // An option is null if its template doesn't exist.
        var candidates = schedule.notificationOptions.FindAll(template => template?.abTest == ABTest);
        // If the player's test group has no templates of its own, those without a group are used.
        if (candidates.Count == 0 && ABTest != "")
            candidates = schedule.notificationOptions.FindAll(static template => template?.abTest == "");
        if (schedule.maxTimesToShow > 0)
            candidates.RemoveAll(template => storage.GetOrCreateStats(template).seen >= schedule.maxTimesToShow);
        return candidates.OrderBy(template => storage.GetOrCreateStats(template).seen);
    }
}
