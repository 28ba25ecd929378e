namespace Kestrine.Automation.Setup;

/// <summary>Whether the player could press anything now.</summary>
public class TrialwickInputSystem
{
    public virtual bool InputEnabled => EventDispatcher.Current is { Enabled: true };
}

/// <summary>Asks the game's own lock, which is set while a screen opens, for example.</summary>
public sealed class GameTrialwickInputSystem : TrialwickInputSystem
{
    [Inject] readonly TrialwickResolver resolver = null!;

    public override bool InputEnabled => resolver.ResolveApp<InteractionLocker>() is { Locked: false };
}
