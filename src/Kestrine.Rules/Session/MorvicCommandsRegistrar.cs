namespace Kestrine.Rules.Session;

/// <summary>All commands of the game. Each says in its type which message it runs; the generator writes the list.</summary>
[CommandList]
static partial class MorvicCommandsRegistrar
{
    public static partial void RegisterTo(CommandsRegistry registry);
}
