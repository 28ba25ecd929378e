/*
 * Describes players as others see them, with records for scores, leaderboard places and linked
 * social profiles. PlayerTO repeats a few values from the full profile and leaves out the rest,
 * such as currencies and purchases.
 */
namespace Kestrine.Model.Player;

[Record]
public partial class PlayerTO : TesselItem
{
    [F(1)] public string clide;
    /// <summary>
    /// Copy the values from the profile member by member, since the field numbers differ: name is 2
    /// here and 4 in MyProfileTO.
    /// </summary>
    [F(2)] public string name;
    [F(5)] public int nameUid;
    [F(6)] public string qlCustomImageKey;
    [F(7)] public int totalMedalScore;
    [F(8)] public string facebookAppScopedId;
    [F(9)] public int totalStars;
    [F(10)] public partial VenueTemplate? venue { get; set; }
    [F(11)] public GradeCountTO[] grades;
    [F(14)] public PlayerVisualsTO? visuals;
}

[Record]
public partial class PlayerAndScoreTO : TesselItem
{
    [F(1)] public PlayerTO? player;
    [F(2)] public int score;
}

[Record]
public partial class ClideAndScoreTO : TesselItem
{
    /// <summary>
    /// A string in place of the whole PlayerTO that PlayerAndScoreTO carries, so the name and
    /// visuals have to come from elsewhere.
    /// </summary>
    [F(1)] public string player;
    [F(2)] public int score;
}

[Record]
public partial class PlayerLeaderboardInfoTO : TesselItem
{
    [F(1)] public int score;
    [F(2)] public int position;
    [F(3)] public int percentile;
}

[Record]
public partial class FacebookProfileData : TesselItem
{
    [F(1)] public string facebookId;
    [F(2)] public partial DateTime lastSyncDate { get; set; }
    [F(3)] public string facebookName;
}

[Record]
public partial class FacebookProfileTO : TesselItem
{
    [F(3)] public string onlineProfileId;
}

[Record]
public partial class InstagramProfileTO : TesselItem
{
    [F(1)] public string onlineProfileId;
}
