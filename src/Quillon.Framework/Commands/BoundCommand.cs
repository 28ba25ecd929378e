namespace Quillon.Framework.Commands;

/// <summary>
/// Makes a command at its first dispatch, injected from where it was bound, and keeps it unless it is meant for one dispatch.
/// </summary>
sealed class BoundCommand<COMMAND, SINGLE>(DiContainer container) where COMMAND : class, new()
{
    COMMAND? cmd;

    public COMMAND Get()
    {
        if (cmd != null) return cmd;
        COMMAND made = new();
        container.Inject(made);
        return cmd = made;
    }

    public void Executed()
    {
        if (cmd is SINGLE)
            cmd = null;
    }
}
