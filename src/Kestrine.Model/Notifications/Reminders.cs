namespace Kestrine.Model.Notifications;

/// <summary>A reminder that the system shows at its time, whether the game runs or not.</summary>
[Record]
public partial class PlatformScheduledNotification : TesselItem
{
    [F(1, Always)] public int instanceId;
    [F(2, Always)] public partial PlatformNotificationTemplate? template { get; set; }
    [F(3, Always)] public partial DateTime scheduleTime { get; set; }
    [F(4)] public List<TextReplacement> replacements;

    /// <summary>One of the template's texts, with this reminder's values in it.</summary>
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

/// <summary>All that the device keeps of its reminders.</summary>
[Record]
public partial class PlatformNotificationStore : TesselItem
{
    [F(1)] public List<PlatformScheduledNotification> scheduled;
    [F(2, Always)] public int idCounter;
    [F(3, Always)] public partial DateTime installDate { get; set; }
    [F(4, Always)] public partial DateTime lastSessionDate { get; set; }
    [F(5)] public List<PlatformNotificationTracking> tracking;
}

/// <summary>What the player wants to be told, and in which language.</summary>
[Record]
public partial class PlatformNotificationPref : TesselItem
{
    [F(1, Always)] public string language;
    [F(2)] public List<PlatformNotificationChannelPref> channelPreferences;
}
