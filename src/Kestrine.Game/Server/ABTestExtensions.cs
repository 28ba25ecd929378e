using System.Diagnostics.CodeAnalysis;
using Kestrine.Model.RemoteConfiguration;

namespace Kestrine.Game.Server;

public static class ABTestExtensions
{
    /// <summary>Whether the player's variant of the test can still be changed.</summary>
    public static bool CanTestBeChanged([NotNullWhen(true)] this ABTest? abTest, bool isNewUser) =>
        abTest is { targetType: ABTestTarget.ABTestAllUsers } || isNewUser && abTest is { targetType: ABTestTarget.ABTestNewUsers };

    /// <summary>Returns the analytics name of this player's initial gameplay flow.</summary>
    public static string GetInitialGameplayFlowName(this FtueConfig ftueConfig) => ftueConfig.initialGameplayFLow?.analyticsFlowName ?? "";
}
