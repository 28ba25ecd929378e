/*
 * Holds small records that describe the device, the player, the connection and what was gained or
 * spent. They carry data only, and a few are built from others, as AudioSettings is from a device
 * and its channels. The enums start with a value for unknown or unspecified, so a field that
 * nobody filled in can be told from a real answer.
 */
namespace Kestrine.Model.Analytics;

// Records that analytics events contain.

[Record]
public partial class AudioChannel : ProtoItem
{
    [F(1)] public string name;
    [F(2)] public double volume;
}

[Record]
public partial class AudioDevice : ProtoItem
{
    public enum AudioDeviceType { Unknown, Wired, Bluetooth }

    [F(1)] public AudioDeviceType type;
    [F(2)] public double volume;
}

[Record]
public partial class AudioSettings : ProtoItem
{
    [F(1)] public AudioDevice? device;
    [F(2, Repeated)] public AudioChannel[] channels;
}

[Record]
public partial class Connection : ProtoItem
{
    public enum ConnectionStatus { Unknown, Online, Offline }

    [F(1)] public ConnectionStatus status;
}

[Record]
public partial class ConnectionSummary : ProtoItem
{
    [F(1)] public long duration_offline;
}

[Record]
public partial class Consumable : ProtoItem
{
    [F(1)] public string type;
    [F(2)] public long id;
    [F(3)] public long amount;
}

[Record]
public partial class Currency : ProtoItem
{
    [F(1)] public long id;
    [F(2)] public long amount;
}

[Record]
public partial class Demographics : ProtoItem
{
    public enum Gender { Unspecified, Male, Female }

    [F(1)] public Gender gender;
}

[Record]
public partial class Device : ProtoItem
{
    [F(1)] public string os_version;
    [F(2)] public string model;
    [F(3)] public string lod;
}

[Record]
public partial class Geo : ProtoItem
{
    public enum GeoSource { Unknown, IPResolved, DeviceSettings }

    /// <summary>
    /// Says how to read the fields below: a place resolved from the IP address is where the
    /// connection appears to be, while device settings reflect what the user chose.
    /// </summary>
    [F(1)] public GeoSource source;
    [F(2)] public string country_code;
    [F(3)] public string state;
    [F(4)] public string city;
    [F(5)] public string time_zone;
}

[Record]
public partial class Identity : ProtoItem
{
    public enum IdentityPlatform { Unspecified, InstallID, Appsflyer, Facebook, HarrowbyID, AppleMusic }

    [F(1)] public IdentityPlatform platform;
    /// <summary>
    /// Has meaning only together with platform: the same string under Facebook and under AppleMusic
    /// names two different identities.
    /// </summary>
    [F(2)] public string id;
}

[Record]
public partial class InAppAdvertising : ProtoItem
{
    /// <summary>
    /// Not the numbering of VideoAdType: there RewardedAd is 0 and Interstitial 1, here the formats
    /// are 1 and 2. A cast would turn RewardedAd into Unspecified and Interstitial into Rewarded.
    /// </summary>
    public enum AdFormat { Unspecified, Rewarded, Interstitial, Banned }

    [F(1)] public string placement;
    [F(2)] public AdFormat format;
}

[Record]
public partial class Infrastructure : ProtoItem
{
    public enum InfrastructureProvider { Unknown, AWS, GCP }

    [F(1)] public InfrastructureProvider provider;
    [F(2)] public string region;
}

[Record]
public partial class Language : ProtoItem
{
    [F(1)] public string locale;
}

[Record]
public partial class Network : ProtoItem
{
    public enum NetworkReachability { Unknown, NotReachable, Wifi, Carrier }

    [F(1)] public NetworkReachability reachability;
}

[Record]
public partial class Reward : ProtoItem
{
    [F(1)] public string type;
    [F(2)] public long id;
    [F(3)] public long amount;
}

[Record]
public partial class SessionEnd : ProtoItem
{
    /// <summary>
    /// A long, while session_time in the class Session is a DateTime, so one can't be assigned to
    /// the other without a conversion.
    /// </summary>
    [F(1)] public long session_time;
    [F(2)] public long number;
    [F(3)] public long duration;
}
