using System.Reflection;

namespace Kestrine.Game.Configuration;

/// <summary>A run of the game for developers, with their tools and a data folder of its own. Players never have one.</summary>
public static class DeveloperRun
{
    public static bool IsOn => ToolAssemblies.Length > 0;
    /// <summary>The developers' tools, whose features are added to the game's.</summary>
    public static Assembly[] ToolAssemblies { get; private set; } = [];

    /// <summary>Makes this a developer run. Called once the engine runs, before the game begins.</summary>
    public static void Begin(params Assembly[] tools)
    {
        ToolAssemblies = tools;
        // A server would refuse what a cheat had changed here.
        MorvicEnvironment.IsDebug = AppProfile.MocksMorvic;
    }

    /// <summary>Called when a session begins on a server, which says whether it accepts cheats.</summary>
    public static void FollowServer(bool allowsCheats)
    {
        if (IsOn) MorvicEnvironment.IsDebug = allowsCheats;
    }

    /// <summary>Ends the developer run, for tests and the gallery: players' runs follow in the same process.</summary>
    public static void End()
    {
        ToolAssemblies = [];
        MorvicEnvironment.IsDebug = false;
    }
}
