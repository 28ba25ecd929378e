namespace Kestrine.Game.UI.Controls;

/// <summary>An offer that may open by itself, while the player only wants to continue. Implemented by a parent of its buttons.</summary>
public interface IUnsolicitedOffer
{
    /// <summary>Whether the offer has opened by itself this time.</summary>
    bool HasOpenedByItself => true;

    /// <summary>Whether presses on a price count even if they follow each other quickly. For offers that may soon disappear.</summary>
    bool HearsEveryPress => false;

    /// <summary>Whether a press on the control pays for an offer that has opened by itself.</summary>
    static bool IsPrice(SceneObject control) =>
        control.Get<PriceTint>() is { IsFree: false } && control.GetInParents<IUnsolicitedOffer>() is { HasOpenedByItself: true };

    static bool HearsEveryPressOn(SceneObject control) => control.GetInParents<IUnsolicitedOffer>() is { HearsEveryPress: true };
}
