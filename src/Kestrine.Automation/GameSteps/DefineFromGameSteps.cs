/*
 * Script steps that copy a fact from the running game into a script variable. Setup keeps the
 * target variable and any values from the parsed step, and RunAction looks the fact up when the
 * step runs and stores it as text through scenarioDefines. DefineFromSongStep picks a song and
 * lets its subclass's Tell turn it into text, while DefineFactStep leaves the whole lookup to
 * Find. They differ on null: from Tell it is stored as an empty text, from Find it leaves the
 * variable untouched.
 */
using System.Globalization;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Looks;
using Kestrine.Screens.Menu;

namespace Kestrine.Automation.GameSteps;

/// <summary>Stores a fact about a song in a variable. If the script names no song, the one that plays in the menus is used.</summary>
public abstract class DefineFromSongStep<T> : GameTrialwickStep<T> where T : ParserRuleContext
{
    TrialwickReferenceValue? token;
    ITrialwickValue? beatmapIdLabelValue;

    /// <summary>
    /// Expects the variable first and the song's label second, if there is one. Subclasses call it
    /// from Setup with all values of their step.
    /// </summary>
    protected void Read(ValueContext[] values)
    {
        token = ReadReferenceValue(values[0]);
        beatmapIdLabelValue = values.Length > 1 ? ReadValue(values[1]) : null;
    }

    /// <summary>
    /// May return null if the song lacks the fact; the variable then becomes empty, without an
    /// error.
    /// </summary>
    protected abstract string? Tell(SongTemplate song);

    protected override void RunAction()
    {
        // An empty label counts as none, so a script variable without content also leads to the
        // song of the menus.
        var song = beatmapIdLabelValue?.GetStringValue() is { Length: > 0 } label ? FindBeatmap(label).Song
            : resolver.Need<AppMusicSelector>().SongTemplate;
        if (song != null) scenarioDefines.SetTokenValue(token, Tell(song) ?? "");
        else LogError("Invalid song");
    }
}

/// <summary>Stores a song's colour, as six hexadecimal digits.</summary>
public sealed class DefineColourFromSongStep : DefineFromSongStep<Define_colour_from_song_stepContext>
{
    protected override void Setup(Define_colour_from_song_stepContext context) => Read(context.value());
    /// <summary>
    /// Takes the colour at the very start of the song's gradient, so later colours of it play no
    /// part.
    /// </summary>
    protected override string Tell(SongTemplate song) => GradientStringExtensions.GetHexFromColor(song.GetColorGradient().Evaluate(0));
}

public sealed class DefineArtistFromSongStep : DefineFromSongStep<Define_artist_loc_from_song_stepContext>
{
    protected override void Setup(Define_artist_loc_from_song_stepContext context) => Read(context.value());
    protected override string? Tell(SongTemplate song) => song.SongArtistLoc_id;
}

public sealed class DefineTitleFromSongStep : DefineFromSongStep<Define_title_loc_from_song_stepContext>
{
    protected override void Setup(Define_title_loc_from_song_stepContext context) => Read(context.value());
    protected override string? Tell(SongTemplate song) => song.SongTitleLoc_id;
}

public sealed class DefineAlbumTextureFromSongStep : DefineFromSongStep<Define_album_texture_name_from_song_stepContext>
{
    protected override void Setup(Define_album_texture_name_from_song_stepContext context) => Read(context.value());
    /// <summary>
    /// A song without cover art gives null, and thus an empty text in the variable.
    /// </summary>
    protected override string? Tell(SongTemplate song) => song.CoverArtAsset?.name;
}

/// <summary>Stores a value from the game in a variable.</summary>
public abstract class DefineFactStep<T> : GameTrialwickStep<T> where T : ParserRuleContext
{
    protected TrialwickReferenceValue? token;

    /// <summary>
    /// Returns the text to store, or null to store nothing. An implementation that returns null
    /// should log the reason, which Fail does in one go.
    /// </summary>
    protected abstract string? Find();

    protected override void RunAction()
    {
        if (Find() is { } text) scenarioDefines.SetTokenValue(token, text);
    }

    /// <summary>
    /// Writes plain digits whatever the machine's language, so that scripts can compare or
    /// calculate with them.
    /// </summary>
    protected static string Write(long number) => number.ToString(CultureInfo.InvariantCulture);
    /// <summary>Formats a score as players see it.</summary>
    protected static string WriteScore(int score) => Lang.Number(score).ToString();

    /// <summary>
    /// Always returns null, so that Find can log an error and leave the variable alone in a single
    /// expression.
    /// </summary>
    protected string? Fail(string why)
    {
        LogError(why);
        return null;
    }
}

public sealed class DefineScoreFromActiveSongStep : DefineFactStep<Define_score_from_song_stepContext>
{
    protected override void Setup(Define_score_from_song_stepContext context) => token = ReadReferenceValue(context.value());

    protected override string? Find()
    {
        // Resolve is used instead of Need because the model can be absent outside the menus, which
        // is reported as an error of the script.
        if (resolver.Resolve<PlaySongScreenModel>() is not { } home) return Fail("Can't find active beatmap. Not in the Frontend");
        if (home.CurrentBeatmapTO is not { } owned) return Fail("Can't find active beatmap. No valid beatmapTO found");
        return owned.HighestScore is { } score ? WriteScore(score.absoluteScore) : Fail("The active beatmap has no score yet");
    }
}

public sealed class DefineScoreFromRhythmGameStep : DefineFactStep<Define_score_from_rhythm_game_stepContext>
{
    protected override void Setup(Define_score_from_rhythm_game_stepContext context) => token = ReadReferenceValue(context.value());

    protected override string? Find()
    {
        if (resolver.Resolve<GameScoring>() is not { } scoring) return Fail("Can't find GameScoring. Not in the RhythmGame");
        // With this developer setting, the interaction score is stored as plain digits. Otherwise
        // the score is calculated from the interaction and stage scores and formatted as for
        // players, so the two forms can't be compared as texts.
        if (resolver.Need<DeviceSettings>().Developer.DebugSettings_ShowRawScoreValues.Value) return Write(scoring.InteractionScore);
        return WriteScore(resolver.Need<GradingSystem>().CalculateBeatmapScoreStruct(scoring.InteractionScore, scoring.StageScore,
            scoring.AbsoluteMaxScoreForStages, resolver.Need<GameSetup>().BeatMap, forHud: false).Absolute);
    }
}

public sealed class DefineValueFromCurrencyStep : DefineFactStep<Define_value_from_currency_amountContext>
{
    ITrialwickValue currencyValue = null!;
    /// <summary>
    /// True if the script asks for the actual amount, false for the amount that the player has last
    /// seen.
    /// </summary>
    bool useActualValue;

    protected override void Setup(Define_value_from_currency_amountContext context)
    {
        token = ReadReferenceValue(context.value(0));
        currencyValue = ReadValue(context.value(1));
        useActualValue = context.ACTUAL() != null;
    }

    /// <summary>
    /// Never returns null: an unknown currency is logged as an error, but the variable still
    /// becomes "0".
    /// </summary>
    protected override string Find()
    {
        var id = currencyValue.GetStringValue();
        var currencies = resolver.Need<UserCurrencies>();
        long amount = 0;
        if (FindCurrency(id) is not { } currency) LogError("Cannot find currency with idlabel - " + id);
        else amount = useActualValue ? currencies.GetActualValue(currency) : currencies.GetLastSeenValue(currency);
        Log($"Currency {id} [{amount}]. Storing in value {token?.ReferenceToken}");
        return Write(amount);
    }
}

public sealed class DefineCardsOwnedCountStep : DefineFactStep<Define_cards_owned_countContext>
{
    ITrialwickValue cardIdValue = null!;

    protected override void Setup(Define_cards_owned_countContext context)
    {
        token = ReadReferenceValue(context.value(0));
        cardIdValue = ReadValue(context.value(1));
    }

    protected override string? Find()
    {
        var id = cardIdValue.GetStringValue();
        // The prefix may be left out: "gold" finds a card called "gold" or "cards-gold", in any
        // case of letters. The first match in the order of the configuration wins.
        var card = Array.Find(Config.GameConfig.Cards, each => IsCalled(each, id) || IsCalled(each, "cards-" + id));
        // An unknown card is an error and stores nothing, whereas a known card that the player
        // doesn't own stores "0".
        return card == null ? Fail("Invalid card: " + id) : Write(resolver.Need<UserCases>().GetCardAndCount(card)?.count ?? 0);
    }

    static bool IsCalled(CardTemplate card, string name) => string.Equals(card.idLabel, name, StringComparison.OrdinalIgnoreCase);
}

/// <summary>Stores the id of the song on the home screen, or of the song that is being played.</summary>
public sealed class GetBeatmapIDStep : DefineFactStep<Get_beatmap_idContext>
{
    /// <summary>
    /// Chooses the source: the song chosen on the home screen if true, the one being played if
    /// false.
    /// </summary>
    bool homescreen;

    protected override void Setup(Get_beatmap_idContext context)
    {
        token = ReadReferenceValue(context.value());
        homescreen = context.homescreen() != null;
    }

    protected override string? Find()
    {
        if (homescreen)
            return resolver.Need<PlaySongScreenModel>().CurrentBeatmapTemplate is { } chosen ? Write(chosen.id) : Fail("No song is chosen");
        // Both the setup and its song can be missing, and both cases lead to the error below.
        if (resolver.Resolve<GameSetup>()?.BeatMap is { } played) return Write(played.id);
        LogError("Game setup is null, command can only be used in songa");
        // Unlike Fail, this clears the variable, so that an id from an earlier step doesn't stay
        // in it.
        return "";
    }
}

public sealed class SetTotalSongNumberStep : DefineFactStep<Set_total_song_numberContext>
{
    protected override void Setup(Set_total_song_numberContext context) => token = ReadReferenceValue(context.value());
    /// <summary>
    /// The songs of the first-run tutorial are left out of this number, so it can be lower than the
    /// count of all unlocked songs.
    /// </summary>
    protected override string Find() => Write(resolver.Need<UserBeatmaps>().NumUnlockedSongsWithoutFtueSongs);
}
