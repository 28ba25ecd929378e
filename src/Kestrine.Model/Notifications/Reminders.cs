namespace Kestrine.Model.Notifications;

/// <summary>A scheduled reminder, which the system shows at its time even if the game isn't running.</summary>
[Record]
public partial class PlatformScheduledNotification : TesselItem
{
    [F(1, Always)] public int instanceId;
    [F(2, Always)] public partial PlatformNotificationTemplate? template { get; set; }
    [F(3, Always)] public partial DateTime scheduleTime { get; set; }
    [F(4)] public List<TextReplacement> replacements;

    /// <summary>Returns the text in the player's language, with this reminder's values inserted.</summary>
    public string Translate(Translation? translation)
    {
        if (translation is null || replacements.Count == 0) return Lang.Tran(translation) ?? "";
        var text = Lang.TranWithParams(translation);
        foreach (var replacement in replacements) text.Bind(replacement.key, replacement.stringValue);
        return text.Write().ToString();
    }
}

[Record]
public partial class TextReplacement : ProtoItem
{
    [F(1)] public string key;
    [F(2)] public string stringValue;
}

/// <summary>How often the player has seen the reminders of a template, and acted on them.</summary>
[Record]
public partial class PlatformNotificationTracking : TesselItem
{
    [F(1)] public partial PlatformNotificationTemplate? notification { get; set; }
    [F(2, Always)] public int seen;
    [F(3, Always)] public int actioned;
}

/// <summary>Everything that the device stores about its reminders.</summary>
[Record]
public partial class PlatformNotificationStore : TesselItem
{
    [F(1)] public List<PlatformScheduledNotification> scheduled;
    [F(2, Always)] public int idCounter;
    [F(3, Always)] public partial DateTime installDate { get; set; }
    [F(4, Always)] public partial DateTime lastSessionDate { get; set; }
    [F(5)] public List<PlatformNotificationTracking> tracking;
}

/// <summary>The player's settings for notifications, and their language.</summary>
[Record]
public partial class PlatformNotificationPref : TesselItem
{
    [F(1, Always)] public string language;
    [F(2)] public List<PlatformNotificationChannelPref> channelPreferences;
}
