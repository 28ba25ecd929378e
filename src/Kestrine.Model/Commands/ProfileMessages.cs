/*
 * Pairs small requests with the replies that bring back a player's name number or profile. The
 * requests without fields do not say who is asking, while the debug request names a player by
 * clide.
 */
namespace Kestrine.Model.Commands;

[Record]
public partial class GetNameUid_Req : TesselItem;

[Record]
public partial class GetNameUid_Resp : TesselItem
{
    [F(1)] public int nameUid;
}

[Record]
public partial class GetNameUidLegacy_Req : TesselItem;

[Record]
public partial class GetNameUidLegacy_Resp : TesselItem
{
    /// <summary>
    /// Same shape as GetNameUid_Resp, but it has its own call number, RpcType 35 instead of 12.
    /// </summary>
    [F(1)] public int nameUid;
}

[Record]
public partial class GetCurrentUserProfile_Req : TesselItem;

[Record]
public partial class GetCurrentUserProfile_Resp : TesselItem
{
    [F(1)] public MyProfileTO? profile;
}

[Record]
public partial class DebugOnlyGetPlayerProfile_Req : TesselItem
{
    [F(1)] public string clide;
}

[Record]
public partial class DebugOnlyGetPlayerProfile_Resp : TesselItem
{
    [F(1)] public MyProfileTO? player;
    [F(2)] public int regularLeaderboardPercentile;
    [F(3)] public int deluxeLeaderboardPercentile;
}
