namespace Kestrine.Rules.Session;

/// <summary>Registers all commands of the game. A generator writes the list, from the message type that each command names.</summary>
[CommandList]
static partial class MorvicCommandsRegistrar
{
    public static partial void RegisterTo(CommandsRegistry registry);
}
