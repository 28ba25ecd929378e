/*
 * Follows brags about one song between the player and a friend: sending, receiving, updating from
 * a leaderboard, hiding and clearing out. The steps share one profile and build on each other, so
 * their order matters.
 */
using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Player;

public class BragTests : BoxesTest
{
    [Fact]
    public void Received_brags_are_kept_until_there_are_too_many_old_ones()
    {
        Config.FeatureFlags.SanitiseBrags = new(Root) { matches = [new(Root)] };
        Config.TopOfFunnelConfig.DisplayScoresForDifficulty = [];
        Win([Beatmaps[0]]);
        var song = Profile.beatmaps!.beatmaps[0];
        song.HighestScore!.absoluteScore = 500;
        Do(new FriendBragSent_MorvicAudit(Root) { beatmap = Beatmaps[0], targetPlayerId = "ann" });
        // Sending to the same friend again must not list her twice.
        Do(new FriendBragSent_MorvicAudit(Root) { beatmap = Beatmaps[0], targetPlayerId = "ann" });
        Assert.Equal(["ann"], song.BragState!.braggedToPlayers);

        Receive("1", 0, 600);
        Receive("2", 0, 700);
        Receive("3", 1, 800);
        // A brag from the friend clears the list of those already bragged to. Brag 2 has the same
        // time as brag 1 and is not kept, while brag 3 is a second later.
        Assert.Empty(song.BragState.braggedToPlayers);
        Assert.Equal(["1", "3"], Profile.friendBrags!.Brags.Select(brag => brag.id));

        Do(new FriendLeaderboardSynced_MorvicAudit(Root) { beatmap = Beatmaps[0], entries = [new(Root) { player = "ann", score = 700 }] });
        Assert.Equal([700, 800], Profile.friendBrags.Brags.Select(brag => brag.scoreToBeat!.absoluteScore));
        Do(new HideBrag_MorvicAudit(Root) { bragId = "3" });
        Assert.True(Profile.friendBrags.Brags[1].hidden);

        // Old brags are dropped when there are too many.
        var brags = Get<UserFriendBrags>();
        Now += TimeSpan.FromDays(3);
        // The method below is called directly and not through Do, so the test sets the execution
        // time itself.
        Context.Time.ExecutionTimestamp = Now;
        brags.Cmd_SanitiseBragsOnSessionStart(2, 1);
        Assert.Equal(2, brags.Data.Brags.Count);
        // With two brags and a limit of one, both old ones go, not just the surplus one.
        brags.Cmd_SanitiseBragsOnSessionStart(1, 1);
        Assert.Empty(brags.Data.Brags);

        void Receive(string id, int second, int score) => Do(new FriendBragReceived_MorvicAudit(Root)
        {
            Brag = new(Root) { id = id, timestamp = Now.AddSeconds(second), beatmap = Beatmaps[0], sendingClide = "ann",
                score = new(Root) { absoluteScore = score } },
        });
    }
}
