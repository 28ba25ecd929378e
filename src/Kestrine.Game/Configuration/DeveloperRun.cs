using System.Reflection;

namespace Kestrine.Game.Configuration;

/// <summary>A run of the game for developers, with their tools and a data folder of its own.</summary>
public static class DeveloperRun
{
    public static bool IsOn => ToolAssemblies.Length > 0;
    /// <summary>The assemblies of the developers' tools. Their features are added to the game.</summary>
    public static Assembly[] ToolAssemblies { get; private set; } = [];

    /// <summary>Makes this a developer run. Called after the engine has started, and before the game begins.</summary>
    public static void Begin(params Assembly[] tools)
    {
        ToolAssemblies = tools;
        // Cheats only work without a server, since a server would refuse their changes.
        MorvicEnvironment.IsDebug = AppProfile.MocksMorvic;
    }

    /// <summary>Allows cheats in a developer run only if the session's server accepts them.</summary>
    public static void FollowServer(bool allowsCheats)
    {
        if (IsOn) MorvicEnvironment.IsDebug = allowsCheats;
    }

    /// <summary>Ends the developer run, for tests and the gallery, which may start a player's run in the same process.</summary>
    public static void End()
    {
        ToolAssemblies = [];
        MorvicEnvironment.IsDebug = false;
    }
}
