namespace Kestrine.Game.Widgets.Currencies;

/// <summary>Counts a currency up while icons for one or more gains fly to its counter.</summary>
sealed class CurrencyUpdater(IReadOnlyList<CurrencyTotalizerElement> counters)
{
    sealed class StepInProgress(CurrencyTransactionStep step)
    {
        public float Progress;
        public bool Complete;
        public CurrencyTransactionStep Step => step;
        public int Shown => (int)MathF.Round(step.AmountGained * Math.Clamp(Progress, 0, 1), MidpointRounding.ToEven);
    }

    readonly Dictionary<int, StepInProgress> stepsByUid = [];
    int startingValue;

    public bool IsComplete => stepsByUid.Count == 0;

    /// <returns>False if this step is being counted already.</returns>
    public bool AddTransactionStep(CurrencyTransactionStep step)
    {
        if (stepsByUid.ContainsKey(step.Uid)) return false;
        if (IsComplete)
        {
            startingValue = counters[0].Value;
            foreach (var counter in counters)
                if (counter) counter.StartCurrencyChange();
        }
        stepsByUid[step.Uid] = new(step);
        return true;
    }

    public void UpdateTransactionStep(CurrencyTransactionStep step, float progress)
    {
        if (!stepsByUid.TryGetValue(step.Uid, out var running)) return;
        running.Progress = progress;
        Refresh();
    }

    public void CompleteTransactionStep(CurrencyTransactionStep step)
    {
        if (!stepsByUid.TryGetValue(step.Uid, out var running)) return;
        running.Progress = 1;
        running.Complete = true;
        Refresh();
        if (stepsByUid.Values.Any(static other => !other.Complete)) return;
        stepsByUid.Clear();
        foreach (var counter in counters)
            if (counter) counter.EndCurrencyChange();
    }

    /// <summary>Continues counting from another amount, for example after the player has paid something.</summary>
    /// <param name="seen">The amount that is marked as seen. It may include gains whose icons are still flying.</param>
    public void GoOnFrom(int seen)
    {
        startingValue = seen - stepsByUid.Values.Sum(static running => running.Step.Seen ? running.Step.AmountGained : 0);
        Refresh();
    }

    /// <summary>Shows at least 0, since the player may spend a gain while its icons are still flying.</summary>
    void Refresh() => counters.Show(
        Math.Max(0, startingValue + stepsByUid.Values.Sum(static running => running.Shown)), CurrencyTotaliserSource.FromAnimation);
}
