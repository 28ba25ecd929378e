using System.Globalization;
using Kestrine.Game.Commands;
using Kestrine.Model.Commands;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Home;
using Kestrine.Workshop.Cheats;

namespace Kestrine.Automation.GameSteps;

/// <summary>A step that changes the player by a cheat. One that is refused fails it.</summary>
public abstract class CheatStep<T> : TrialwickStep<T> where T : ParserRuleContext
{
    protected void Cheat(CheatType cheat, int value1, long longValue1 = 0)
    {
        Cheat_MorvicAudit command = new(resolver.Need<GameConfig>().Root) { cheat = cheat, value1 = value1, longvalue1 = longValue1 };
        var result = resolver.Need<IMorvicClient>().ExecuteAndCaptureEvents<Transaction>(command, static _ => { });
        if (!result.IsSuccessful) LogError($"{cheat} was refused: {result.ErrorMessage}");
    }
}

public sealed class SetCurrencyStep : CheatStep<Set_currency_stepContext>
{
    ITrialwickValue currencyValue = null!, amountValue = null!;

    protected override void Setup(Set_currency_stepContext context) =>
        (currencyValue, amountValue) = (ReadValue(context.value(0)), ReadValue(context.value(1)));

    protected override void RunAction()
    {
        var (id, amount) = (currencyValue.GetStringValue(), amountValue.GetIntValue());
        if (resolver.Need<GameConfig>().Currencies.FirstOrDefault(each => each.idLabel == id) is not { } currency)
        {
            LogError("Invalid currency: " + id);
            return;
        }
        Log($"Setting {id}, to {amount}.");
        Cheat(CheatType.Currency, amount - (int)resolver.Need<UserCurrencies>().GetActualValue(currency), currency.id);
    }
}

public sealed class DefineValueFromCurrencyStep : TrialwickStep<Define_value_from_currency_amountContext>
{
    TrialwickReferenceValue? token;
    ITrialwickValue currencyValue = null!;
    bool isActual;

    protected override void Setup(Define_value_from_currency_amountContext context) =>
        (token, currencyValue, isActual) = (ReadReferenceValue(context.value(0)), ReadValue(context.value(1)), context.ACTUAL() != null);

    protected override void RunAction()
    {
        var id = currencyValue.GetStringValue();
        if (resolver.Need<GameConfig>().Currencies.FirstOrDefault(each => each.idLabel == id) is not { } currency)
        {
            LogError("Cannot find currency with idlabel - " + id);
            return;
        }
        var currencies = resolver.Need<UserCurrencies>();
        long amount = isActual ? currencies.GetActualValue(currency) : currencies.GetLastSeenValue(currency);
        scenarioDefines.SetTokenValue(token, amount.ToString(CultureInfo.InvariantCulture));
    }
}

/// <summary>The game's clock knows whole minutes.</summary>
public sealed class SkipTimeStep : CheatStep<Skip_time_stepContext>
{
    TrialwickTimespan skipAmount = null!;

    protected override void Setup(Skip_time_stepContext context) => skipAmount = new(context.time(), valueFactory);

    protected override void RunAction()
    {
        var skip = skipAmount.ToTimespan();
        var minutes = (int)Math.Round(skip.TotalMinutes, MidpointRounding.ToEven);
        if (minutes == 0) LogError("time skip step has 0 duration");
        else
        {
            Log(string.Create(CultureInfo.InvariantCulture, $"Skipping ahead {skip.TotalSeconds} seconds."));
            Cheat(CheatType.SkipTime, minutes);
        }
    }
}

public sealed class SetSongStep : TrialwickStep<Set_song_stepContext>
{
    ITrialwickValue songValue = null!;

    protected override void Setup(Set_song_stepContext context) => songValue = ReadValue(context.value());

    protected override void RunAction()
    {
        var id = songValue.GetStringValue();
        if (Config.SongConfig.Beatmaps.FirstOrDefault(each => each.idLabel == id) is { } song)
            resolver.Need<PlaySongScreenController>().SetSong(song, SongSelectSourceType.SongCollection, playAudio: true);
        else LogError("Invalid beatmap: " + id);
    }
}
