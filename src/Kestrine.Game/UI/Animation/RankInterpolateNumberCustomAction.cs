namespace Kestrine.Game.UI.Animation;

/// <summary>Animates a rank in a text, as in 3rd, 2nd, 1st. If the player had no rank before (-1), the new one appears at once.</summary>
public sealed class RankInterpolateNumberCustomAction : CountingCustomAction
{
    const int NoRank = -1;

    public override void PerformAction(float easedValue)
    {
        if (from != NoRank)
            base.PerformAction(easedValue);
        else
            SetValue(easedValue > 0.5f ? to : NoRank);
    }

    protected override void Show(TamberText text, int number)
    {
        if (number == NoRank)
            text.SetLoc("rank-not-set-dash");
        else
            text.SetLocOrdinal(number);
    }
}
