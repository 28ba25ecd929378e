/*
 * Checks tutorial flags and counters by running commands against a small configuration and reading
 * the values back after Reload, so that a value kept outside the profile shows up as lost.
 */
namespace Kestrine.Rules.Tests.Player;

public class TutorialTests : RulesTest
{
    readonly FtueFlag begun, taken, local;
    readonly FtueCounter plays;

    public TutorialTests()
    {
        Config.FtueFlags = [begun = new(Root) { id = 1, idLabel = "begun", Value = true }, taken = new(Root) { id = 2, idLabel = "taken" },
            local = new(Root) { id = 3, PerSessionClientOnly = true }];
        Config.FtueCounters = [plays = new(Root) { id = 1 }];
        Config.LiveOpsLeaderboardEventSettings.ftureFirstFreeSongGivenFlag = taken;
    }

    [Fact]
    public void The_flags_and_counters_of_tutorials_are_saved_in_the_profile()
    {
        Set(taken, true);
        Set(taken, true);
        Set(begun, false);
        // Value is left out and is therefore false. This flag can't be cleared, because the
        // constructor made it the ftureFirstFreeSongGivenFlag; begun, an ordinary flag, was
        // cleared just before.
        Refuses(ErrorCodes.FtueSetFlag, new SetFtueFlag_MorvicAudit(Root) { Flag = taken });
        Refuses(ErrorCodes.FtueSetFlagLocalOnly, new SetFtueFlag_MorvicAudit(Root) { Flag = local, Value = true });
        // The command refuses a PerSessionClientOnly flag, so the test sets it directly on the
        // system. It is gone after Reload.
        Get<UserFtueFlags>().SetLocalClientFlag(local, true);
        Assert.True(Get<UserFtueFlags>().IsFlagSet(local));
        Count(3);
        Count(-5);
        Reload();
        Assert.Equal([2u], Profile.ftueFlags!.Flags_id);
        // The counter may go below zero: 3 - 5 = -2.
        Assert.Equal((false, true, false, -2), (Is(begun), Is(taken), Is(local), Get<UserFtueCounters>().GetCount(plays)));
        Do(new ModifyFtueCounter_MorvicAudit(Root) { counter = plays, resetToZeroAndApplyDelta = true, changeDelta = 4 });
        Assert.Equal(4, Get<UserFtueCounters>().GetCount(plays));
        // With resetToZero the delta is ignored, so the result is 0 and not 4 or 8.
        Do(new ModifyFtueCounter_MorvicAudit(Root) { counter = plays, resetToZero = true, changeDelta = 4 });
        Assert.Equal(0, Get<UserFtueCounters>().GetCount(plays));

        void Set(FtueFlag flag, bool value) => Do(new SetFtueFlag_MorvicAudit(Root) { Flag = flag, Value = value });
        void Count(int delta) => Do(new ModifyFtueCounter_MorvicAudit(Root) { counter = plays, changeDelta = delta });
        bool Is(FtueFlag flag) => Get<UserFtueFlags>().IsFlagSet(flag);
    }
}
