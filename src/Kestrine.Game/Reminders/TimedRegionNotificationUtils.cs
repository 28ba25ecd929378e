using Kestrine.Online.Reminders;

namespace Kestrine.Game.Reminders;

/// <summary>Calculates the times of reminders about the start or end of a period, such as an event, a season or an offer.</summary>
public sealed class TimedRegionNotificationUtils(DeviceSettings deviceSettings)
{
    const string Channel = "TimedRegionNotifs";

    /// <param name="AtTimeUtc">When the reminder is due, on the device's clock.</param>
    /// <param name="StaggerRandomAmount">The reminder's random delay in seconds, so that not all players are reminded together.</param>
    public readonly record struct ProcessResult(
        bool Valid, DateTime AtTimeUtc, PlatformNotificationTemplate? Notification, int StaggerRandomAmount);

    public TimeZoneInfo localTimeZone { get; init; } = TimeZoneInfo.Local;

    /// <summary>Finds out when a reminder is due, if at all. The times passed in are on the server's clock.</summary>
    public ProcessResult ProcessNotification(
        TimedRegionNotification? notification, DateTime timeNowServerUtc, DateTime startTimeUtc, DateTime endTimeUtc)
    {
        if (notification is null) return Abort("Notification is null. Aborting.");
        if (notification.NotificationToTrigger is not { } template) return Abort("NotificationToTrigger is null. Aborting.");
        if (notification.UseStartOrEndTime == TimedRegionNotificationOption.NA)
            return Abort("Notification has UseStartOrEndTime as 'NA'. Aborting.");
        if (endTimeUtc < startTimeUtc) return Abort("endTime is before startTime Aborting.");
        var regionTime = notification.UseStartOrEndTime == TimedRegionNotificationOption.UseStartTime ? startTimeUtc : endTimeUtc;
        var time = regionTime + notification.TimeOffset;
        if (time < startTimeUtc) return Abort("Notification generated a time before the start time.");
        if (notification.UseLocalTimeOptions is { } options)
        {
            time = GetLocalTime(regionTime, options);
            // If the event begins after the configured time of day, the reminder is due on the next day.
            if (regionTime == startTimeUtc && time < startTimeUtc && options.PlusDaysFromRegionTime == 0) time = time.AddDays(1);
        }
        if (timeNowServerUtc >= time) return Abort("Notification queue time was past the current time, not queueing.");
        var stagger = deviceSettings.NotificationTimeStagger.Value
            ? Random.Shared.Next(Math.Max(1, (int)notification.NotificationTimeStagger.TotalSeconds)) : 0;
        time += notification.NotificationTimeOffset + TimeSpan.FromSeconds(stagger);
        if (notification.DontQueueIfPastEndTime && time > endTimeUtc)
            return Abort("Notification was set to DontQueueIfPastEndTime and the time was past the end time.");

        // Converted to the device's clock, which may differ from the game's: without a server, the game's clock continues from the last
        // save.
        var deviceTime = Time.UtcNow + (time - timeNowServerUtc);
        Logger.LogCh(Channel, "Found a valid notification, toQueuePlusStaggerUtc:", time, ", timeNowServerUtc =", timeNowServerUtc);
        Logger.LogCh(Channel, "toQueueDeviceUtc:", deviceTime, ", time now device local:", Time.UtcNow.ToLocalTime(),
            ", serverTimeOffset:", TimeSpan.FromMilliseconds(ServerTime.Instance.serverTimeMsOffset));
        Logger.LogCh(Channel, "to queue device local time:", deviceTime.ToLocalTime(), ", device DateTime.UtcNow:", Time.UtcNow);
        Logger.LogCh(Channel, "region start time =", startTimeUtc, ", end time =", endTimeUtc, " notification =", template.id);
        return new(true, deviceTime, template, stagger);
    }

    /// <summary>Returns, in UTC, the configured time of day in the player's time zone.</summary>
    DateTime GetLocalTime(DateTime regionTime, TimedRegionNotificationLocalTime options)
    {
        var time = options.LocalTime;
        var local = TimeZoneInfo.ConvertTimeFromUtc(regionTime, localTimeZone).Date + new TimeSpan(time.Hours, time.Minutes, time.Seconds);
        return LocalClock.ToUniversalTime(local, localTimeZone).AddDays(options.PlusDaysFromRegionTime);
    }

    static ProcessResult Abort(string why)
    {
        Logger.LogCh(Channel, why);
        return default;
    }
}
