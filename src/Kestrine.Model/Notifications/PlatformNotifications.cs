namespace Kestrine.Model.Notifications;

[Record]
public partial class PlatformNotificationChannel : TesselItem
{
    [F(1)] public string id;
    [F(2)] public string idLabel;
    [F(3)] public partial Translation? title { get; set; }
    [F(4)] public string sound;
    [F(5)] public bool vibration;
    [F(6)] public bool light;
    [F(7)] public partial Translation? requestPermissionsTip { get; set; }
    [F(8)] public uint cooldownInMinutes;
    [F(9)] public partial Translation? requestPermissionsTipTitle { get; set; }
    [F(10)] public partial Translation? requestPermissionsTipTitleOk { get; set; }
    [F(11)] public partial Translation? requestPermissionsTipTitleCancel { get; set; }
    [F(12)] public partial Translation? requestSettingsTitle { get; set; }
    [F(13)] public partial Translation? requestSettingsBody { get; set; }
    [F(14)] public partial Translation? requestSettingsOk { get; set; }
    [F(15)] public partial Translation? requestSettingsCancel { get; set; }
}

[Record]
public partial class PlatformNotificationTemplate : TesselItem
{
    [F(3)] public string id;
    [F(4)] public string view;
    [F(5)] public partial Translation? title { get; set; }
    [F(6)] public partial Translation? body { get; set; }
    [F(9)] public partial PlatformNotificationChannel? channel { get; set; }
    [F(12)] public string icon;
    [F(13)] public string bigIcon;
    [F(14)] public partial Translation? iosBody { get; set; }
    [F(15)] public string customImage;
    [F(16)] public string abTest;
    [F(17)] public string bigPicture;
}

[Record]
public partial class PlatformNotificationChannelPref : TesselItem
{
    [F(1)] public partial PlatformNotificationChannel? channel { get; set; }
    [F(2)] public bool pushesEnabled;
}
