using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Giving;

public class QuestionnaireTests : BoxesTest
{
    readonly QuestionnaireTemplate questionnaire;
    readonly CurrencyDefinition changes;

    public QuestionnaireTests()
    {
        SongWeightingTag calm = new(Root) { id = 1, idLabel = "calm" }, loud = new(Root) { id = 2, idLabel = "loud" };
        base.Songs.SongWeightingTags = [calm, loud];
        changes = new(Root) { id = 9, idLabel = "changes" };
        Config.Currencies = [.. Config.Currencies, changes];
        Config.CommonCurrencies.MusicPreferenceChangeCurrency = changes;
        QuestionnaireQuestionTemplate second = new(Root) { id = 2, idLabel = "second", answers = [Answer(calm, 100, null)] };
        QuestionnaireQuestionTemplate first = new(Root) { id = 1, idLabel = "first",
            answers = [Answer(loud, 2000, second), Answer(calm, 2000, second)] };
        Config.QuestionnaireQuestions = [first, second];
        questionnaire = new(Root) { id = 1, firstQuestion = first };
        Config.Questionnaires = [questionnaire];

        var campaign = Config.CampaignSongsConfig;
        campaign.taggingVersion = 1;
        campaign.startingBeatmapsCount = 2;
        campaign.tutorialBeatmapCount = 2;
        campaign.profileTagWeightsMultiplier3dp = 1000;
        Beatmaps[6].availability = Beatmaps[7].availability = BeatmapAvailability.Tutorial;
        Beatmaps[3].Song!.weightingTags = [new(Root) { tag = loud, weight3dp = 500 }];
        Beatmaps[4].Song!.weightingTags = [new(Root) { tag = loud, weight3dp = 1000 }];

        QuestionnaireAnswerTemplate Answer(SongWeightingTag tag, int weight, QuestionnaireQuestionTemplate? next) => new(Root)
        {
            nextQuestion = next, weightingTagModifiers = [new(Root) { tag = tag, values3dp = [weight] }],
        };
    }

    AnswerQuestionnaire_MorvicAudit Answers(int first, int second) => new(Root)
    {
        questionnaire = questionnaire,
        answers = [new(Root) { question_id = 1, answerIndexes = [first] }, new(Root) { question_id = 2, answerIndexes = [second] }],
    };

    [Fact]
    public void The_first_songs_match_the_music_taste_of_a_new_player()
    {
        Do(Answers(0, 0));
        Assert.Equal([Beatmaps[4], Beatmaps[3], Beatmaps[6], Beatmaps[7]], Profile.beatmaps!.beatmaps.Select(song => song.template));
        Assert.Equal(Beatmaps[7], Profile.frontendState!.selectedBeatmap);
        Assert.Empty(Profile.transactions!.unseenTransactions);

        // Changing the taste costs something, but a refused change doesn't.
        Refuses(ErrorCodes.CampaignSongs_ChangeUsingCurrencyDisabled, Answers(1, 0));
        Config.FeatureFlags.MusicPreferenceChangeEnabled = new(Root) { matches = [new(Root)] };
        Profile.currencies = [new(Root) { currency = changes, amount = 1 }];
        Reload();
        Refuses(ErrorCodes.CampaignSongs_AnswerOutOfRange, Answers(1, 1));
        Do(Answers(1, 0));
        Assert.Equal(0, Balance(changes));
        var weight = Assert.Single(Profile.subProfileTOs.OfType<CampaignSongsProfileTO>().Single().weightingTags);
        Assert.Equal((1u, 100), (weight.tag_id, weight.weight3dp));
        Refuses(ErrorCodes.CampaignSongs_NotEnoughCurrencyToChangePreferences, Answers(0, 0));
        Assert.Equal(4, Profile.beatmaps!.beatmaps.Count);
    }

    [Fact]
    public void A_changed_music_preference_reorders_the_songs_of_cases()
    {
        Config.FeatureFlags.MusicPreferenceChangeEnabled = new(Root) { matches = [new(Root)] };
        Config.CampaignSongsConfig.startingBeatmapsCount = 1;
        FirstVenue.numCampaignSongs = 2;
        Profile.currencies = [new(Root) { currency = changes, amount = 1 }];
        Beatmaps[0].Song!.weightingTags = [new(Root) { tag = base.Songs.SongWeightingTags[0], weight3dp = 1000 }];
        Do(Answers(0, 0));
        var before = InCase();
        Do(Answers(1, 0));
        var now = InCase();
        Assert.NotEqual(before, now);
        // In the next session, the case still has the same songs.
        Reload();
        Assert.Equal(InCase(), now);

        BeatmapTemplate[] InCase()
        {
            var songs = Get<CasesSystem>().GetAllUnlockData(GenreCase)!;
            return [.. songs.AvailableSongs.Concat(songs.LockedSongsForUI).Select(static song => song.Beatmap)];
        }
    }
}
