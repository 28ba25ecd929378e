using System.Diagnostics.CodeAnalysis;
using Kestrine.Model.RemoteConfiguration;

namespace Kestrine.Game.Server;

public static class ABTestExtensions
{
    /// <summary>Whether this player may still get into the test, or into another variant of it.</summary>
    public static bool CanTestBeChanged([NotNullWhen(true)] this ABTest? abTest, bool isNewUser) =>
        abTest is { targetType: ABTestTarget.ABTestAllUsers } || isNewUser && abTest is { targetType: ABTestTarget.ABTestNewUsers };

    /// <summary>What the first plays are like for this player, as analytics calls it.</summary>
    public static string GetInitialGameplayFlowName(this FtueConfig ftueConfig) => ftueConfig.initialGameplayFLow?.analyticsFlowName ?? "";
}
