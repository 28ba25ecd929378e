using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Screens.Season;

namespace Kestrine.Screens.Tutorials;

/// <summary>Fills in placeholders that can be used in the texts of all tutorials.</summary>
public sealed class FtueBubbleTexts(
    UserSeasons userSeasons, UserCurrencies userCurrencies, UserCampaignSongsProfile userCampaignSongsProfile)
{
    /// <summary>The genre of the last track skin that the player has previewed.</summary>
    public SongGenreTemplate? LastViewedTrackSkinGenre { get; set; }

    public void TryBindGenericTextReplacements(TamberLangTranslator translator)
    {
        if (!Lang.Tran(translator.TranslationId).Contains('[')) return;
        if (userSeasons.ActiveSeason is { } season)
            translator.Bind("seasonName", SeasonElement.GetLocalisedName(season)).Bind(
                "seasonRemaining", TimeElement.GenerateTextForTimeSpan(userSeasons.ActiveSeasonTimeLeft).ToString());
        translator.Bind(
            "musicPreferenceChangeCurrency",
            userCampaignSongsProfile.GetNumberOfChangesLeftForDisplay(userCurrencies.MusicPreferenceChangeCurrencyAmount));
        if (LastViewedTrackSkinGenre is { } genre)
            translator.Bind("lastPreviewedTrackSkinGenre", genre.displayStringLoc).Bind("lastPreviewedTrackSkinGenreColour", genre.colour);
    }
}
