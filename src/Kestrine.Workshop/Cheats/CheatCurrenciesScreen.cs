/*
 * Lets a tester type in new balances, and turns each difference from the current balance into a
 * currency cheat. Setup creates one field for each currency in use on its first call and refreshes
 * the values on every call; OnSubmit reads the fields back. Whether the resulting transactions
 * count as seen decides what is updated afterwards, the currency bar or the home screen's popups.
 * Giving a chart is separate and leaves the dialog open.
 */
using System.Globalization;
using Kestrine.Screens.Menu;

namespace Kestrine.Workshop.Cheats;

/// <summary>Shows and changes the player's balance of every currency. Can also give the player any chart, by its number.</summary>
public sealed class CheatCurrenciesScreen : UIDialog
{
    [Inject] readonly SongConfig songConfig = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly CheatRunner cheats = null!;

    [Authored] ToolList controls = null!;
    [Authored] UIButton cancelButton = null!;
    [Authored] UIButton okButton = null!;

    /// <summary>
    /// Filled by the first Setup and kept afterwards, so that the controls aren't added twice.
    /// </summary>
    readonly List<(CurrencyDefinition Currency, ToolNumberField Value)> elements = [];
    /// <summary>
    /// Created by the first Setup, before the button that reads it.
    /// </summary>
    InputField giveBeatmapField = null!;

    protected override void OnCreated()
    {
        cancelButton.AddListener(Cancel);
        okButton.AddListener(OnSubmit);
    }

    /// <summary>Fills the fields with the current balances. Called each time before the dialog is shown.</summary>
    public void Setup()
    {
        if (elements.Count == 0)
        {
            foreach (var currency in gameConfig!.Currencies)
                if (!currency.deprecated) elements.Add((currency, controls.NumberField(currency.idLabel)));
            giveBeatmapField = controls.TextField("A chart's number");
            controls.Button("Give the chart", OnGiveBeatmap);
        }
        foreach (var (currency, value) in elements)
            value.Text = userCurrencies.GetActualValue(currency).ToString(CultureInfo.CurrentCulture);
    }

    public void Cancel() => Close();

    public void OnSubmit()
    {
        // Holds differences, not balances: with 100 owned, 250 gives a change of 150, and 30 gives
        // -70. Unchanged currencies are left out.
        List<(CurrencyDefinition Currency, int Change)> changes = [];
        var isRight = true;
        foreach (var (currency, value) in elements)
        {
            // The balance is read again, so the result is right even if it has changed since the
            // fields were filled.
            var owned = userCurrencies.GetActualValue(currency);
            if (!value.TryRead(out var wanted)) isRight = false;
            else if (wanted != owned) changes.Add((currency, wanted - owned));
        }
        // If one field is invalid, nothing is given at all.
        if (!isRight) return;

        // If set, transactions are marked as seen and the currency bar is updated at once. If not,
        // they stay unseen for the home screen to present.
        var completes = deviceSettings.Developer.CheatTransactionAutoComplete.Value;
        var gave = false;
        foreach (var (currency, change) in changes)
        {
            // A null result counts as nothing given, and the remaining currencies are still tried.
            if (cheats.Run(CheatType.Currency, change, longValue1: currency.id, dontMarkTransactionsAsSeen: !completes) == null) continue;
            gave = true;
            if (completes) screenManager!.UseScreen<CurrencyHUD>(this, bar => bar.UpdateCurrencyToLastSeenValue(currency));
        }
        Close();
        // The home screen presents rewards that the player hasn't seen yet.
        if (gave && !completes && DiSceneContext.Current is { } scene && scene) scene.Container.Resolve<HomePopups>()?.ShowIfNotAlready();
    }

    public void OnGiveBeatmap()
    {
        // Accepts the separators of the current language, so "1,234" is chart 1234 in American
        // English. Negative numbers and those above 4294967295 fail to parse, and get the same
        // message as unknown charts.
        if (!uint.TryParse(giveBeatmapField.Text, NumberStyles.Number, CultureInfo.CurrentCulture, out var id)
            || !songConfig.Beatmaps.Any(beatmap => beatmap.id == id))
            cheats.Say($"There is no chart with the number \"{giveBeatmapField.Text}\".");
        else cheats.Run(CheatType.UnlockSong, longValue1: id);
    }
}
