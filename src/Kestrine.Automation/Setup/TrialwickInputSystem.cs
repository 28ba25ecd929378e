namespace Kestrine.Automation.Setup;

/// <summary>Tells whether the player could press anything now.</summary>
public class TrialwickInputSystem
{
    public virtual bool InputEnabled => EventDispatcher.Current is { Enabled: true };
}

/// <summary>Uses the game's own lock, which is set while a screen opens, for example, and keeps buttons from being pressed.</summary>
public sealed class GameTrialwickInputSystem : TrialwickInputSystem
{
    [Inject] readonly TrialwickResolver resolver = null!;

    public override bool InputEnabled => resolver.ResolveApp<InteractionLocker>() is { Locked: false };
}
