namespace Kestrine.Model.Payments;

public enum LimitedTrackingStatus : byte { NA, LimitedTracking, NotLimited }

/// <summary>How the player came to install the game, as far as the device knows.</summary>
[Record]
public partial class AttributionTO : ProtoItem
{
    [F(1)] public string appsflyerId;
    [F(2)] public string bundleIdentifier;
    [F(3)] public string osVersion;
    [F(4)] public string idfa;
    [F(5)] public string idfv;
    [F(6)] public int att;
    [F(7)] public string advertisingId;
    [F(8, Always)] public LimitedTrackingStatus lat;
}
