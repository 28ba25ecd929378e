namespace Kestrine.Game.UI.Controls;

/// <summary>Implemented by parents of controls: an offer that may open by itself, while the player only wants to go on.</summary>
public interface IUnsolicitedOffer
{
    /// <summary>Whether the offer has opened by itself this time.</summary>
    bool HasComeUnasked => true;

    /// <summary>Whether every press on a price counts, however fast. For offers that disappear before a player would pause.</summary>
    bool HearsEveryPress => false;

    /// <summary>Whether a press on the control pays for an offer that has opened by itself.</summary>
    static bool IsPrice(SceneObject control) =>
        control.Get<PriceTint>() is { IsFree: false } && control.GetInParents<IUnsolicitedOffer>() is { HasComeUnasked: true };

    static bool HearsEveryPressOn(SceneObject control) => control.GetInParents<IUnsolicitedOffer>() is { HearsEveryPress: true };
}
