namespace Kestrine.Game.UI.Controls;

/// <summary>Around controls: what sells something that nobody asked for, in the way of somebody who only wants to go on.</summary>
public interface IMayComeUnasked
{
    /// <summary>This time.</summary>
    bool HasComeUnasked => true;

    /// <summary>It won't stay until they pause. Whoever presses a price there now means it, however fast.</summary>
    bool HearsEveryPress => false;

    /// <summary>Whether a press there pays for such a thing.</summary>
    static bool IsPrice(SceneObject control) =>
        control.Get<PriceTint>() is { IsFree: false } && control.GetInParents<IMayComeUnasked>() is { HasComeUnasked: true };

    static bool HearsEveryPressOn(SceneObject control) => control.GetInParents<IMayComeUnasked>() is { HearsEveryPress: true };
}
