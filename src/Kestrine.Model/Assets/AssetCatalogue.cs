namespace Kestrine.Model.Assets;

public enum BundleLocation : byte { Local, Remote }

[Database]
public partial class AssetsConfig : TesselDatabase
{
    [F(1)] public string version;
    [Table(2, Repeated)] public VantorAsset[] assets;
    [Table(3, Repeated)] public VantorAssetBundle[] assetBundles;
    [F(4)] public Config? config;
    [Table(5)] public VantorAssetWithVariant[] assetsWithVariant;
    [Table(6)] public VantorAssetVariant[] variants;
}

[Record]
public partial class VantorAssetBundle : TesselItem
{
    [F(1, Always)] public string id;
    [F(2, Repeated)] public partial VantorAssetBundle[] Dependencies { get; set; }
    [F(10)] public BundleLocation Location;
    [F(11)] public string Hash;
    [F(12)] public ulong SizeInBytes;
    [F(13)] public uint CRC;
}

[Record]
public partial class VantorAssetWithVariant : TesselItem
{
    [F(1, Always)] public string id;
    [F(2, Repeated)] public VantorAssetVariantEntry[] variants;
}

[Record]
public partial class VantorAssetVariantEntry : TesselItem
{
    [F(1)] public partial VantorAssetVariant? variant { get; set; }
    [F(2)] public partial VantorAsset? asset { get; set; }
}

[Record]
public partial class VantorAssetVariant : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
}

[Record]
public partial class Config : TesselItem
{
    [F(1)] public int BundleDownloadAttempts = 3;
    [F(2)] public float TimeBetweenDownloadAttempts = 2.0f;
    [F(3)] public int MaxConcurrentBundleLoads = 1;
    [F(27)] public DeviceFilter[] ShowRestorePurchasesButtonInSupport;
    [F(28)] public DeviceFilter[] FacebookEnabled;
    [F(29)] public DeviceFilter[] FriendListEnabled;
    [F(30)] public DeviceFilter[] GlobalLeaderboardEnabled;
    [F(31)] public DeviceFilter[] FriendsLeaderboardEnabled;
    [F(32)] public DeviceFilter[] FriendsSongLeaderboardEnabled;
    [F(33)] public DeviceFilter[] HYIDEnabled;
    [F(34)] public DeviceFilter[] PaymentsSystemEnabled;
    [F(35)] public DeviceFilter[] HYIDSocialEnabled;
    [F(38)] public DeviceFilter[] sendLoadTimeTesting;
    [F(39)] public DeviceFilter[] SendSongPreviewAnalyticsEvent;
    [F(40)] public DeviceFilter[] SendSongCollectionFilterAnalyticsEvent;
    [F(41)] public DeviceFilter[] UseFakeBotProfilePictures;
    [F(42)] public DeviceFilter[] ShowdownAnalyticsSubViews;
    [F(43)] public DeviceFilter[] HidePlaySongScreenOnStarRoad;
    [F(45)] public DeviceFilter[] FacebookLogoutOnSessionStart;
    [F(46)] public DeviceFilter[] CasesSongInfoScreenAutoDownloads;
    [F(48)] public DeviceFilter[] DeferredPaymentCanBuyOtherIAPs;
    [F(49)] public DeviceFilter[] ATTGamePopups;
    [F(50)] public DeviceFilter[] sendGameplayPerformanceTesting;
    [F(60)] public DeviceFilter[] MusicKitEnabled;
    [F(61)] public DeviceFilter[] PlayerSupportEnabled;
    [F(62)] public DeviceFilter[] DeeplinkRewardsEnabled;
}

[Record]
public partial class VantorAsset : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public string name;
    [F(3)] public partial VantorAssetBundle? bundle { get; set; }
}

[Record]
public partial class StreamableImage : TesselItem
{
    [F(1)] public string id;
    [F(2)] public string url;
    [F(3)] public int width;
    [F(4)] public int height;
    [F(5)] public string clickLink;
    [F(6)] public StreamableImageRect? rect;
}

[Record]
public partial class StreamableImageRect : TesselItem
{
    [F(1)] public int x;
    [F(2)] public int y;
    [F(3)] public int width;
    [F(4)] public int height;
}
