using Vantor.Animation;

namespace Kestrine.Game.Widgets.Currencies;

/// <summary>Flies from one place to another once, and then destroys itself.</summary>
public sealed class CurrencyFlyer : Component
{
    const float Duration = 2;

    public void Fly(Vector2 start, Vector2 end)
    {
        Object.Position = new(start, 0);
        Tweens.To(
            () => Object.Position, place => Object.Position = place, new Vector3(end, 0),
            Duration).SetOwner(this).OnComplete(() => Object.Destroy());
    }
}
