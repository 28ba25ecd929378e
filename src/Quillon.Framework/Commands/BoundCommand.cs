namespace Quillon.Framework.Commands;

/// <summary>
/// Creates a command at its first dispatch, and injects it from the container that bound it. The command is reused, unless it implements
/// <typeparamref name="SINGLE"/>.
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
