namespace Kestrine.Game.UI.Animation;

/// <summary>Counts ranks: 3rd, 2nd, 1st. −1 is no rank, from where there is nothing to count.</summary>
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
