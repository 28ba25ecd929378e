/*
 * Turns the answers to the music questionnaire into tag weights in the player's campaign profile.
 * Execute first rejects a missing questionnaire and passes over one without tag weights.
 * ApplyProfileWeightings then checks the price and lets FindAnswers walk the chain of questions,
 * and writes to the profile after both have succeeded. The starter songs come last, since they are
 * taken from the campaign order that the new weights determine.
 */
namespace Kestrine.Rules.Giving;

/// <summary>
/// Stores which music the player likes, which determines the order of their campaign. A new player also gets their first songs. Changing
/// the answers costs something, unless the songs' tags have changed since the last time.
/// </summary>
sealed partial class AnswerQuestionnaire_MorvicAuditCmd : AuditCommand<AnswerQuestionnaire_MorvicAudit>
{
    /// <summary>
    /// Limits the walk in FindAnswers, so that questions that lead back to one another can't keep
    /// it running. The walk then ends successfully with the questions collected so far.
    /// </summary>
    const int MostQuestions = 100;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly CampaignSongsConfig campaignSongsConfig = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly CasesSystem cases = null!;
    [Inject] readonly UserCampaignSongsProfile campaignSongsProfile = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    public override MorvicResult Execute(AnswerQuestionnaire_MorvicAudit audit)
    {
        if (audit.questionnaire == null)
            return MorvicResult.CreateFail(ErrorCodes.CampaignSongs_Questionnaire_Null, "Null questionnaire ref");
        // A questionnaire that isn't about music changes nothing.
        if (audit.questionnaire.firstQuestion is not { } first || first.answers.All(answer => answer.weightingTagModifiers.Length == 0))
            return MorvicResult.SuccessfulResult;
        var result = ApplyProfileWeightings(audit);
        if (result.IsSuccessful) AddStarterBeatmapsIfRequired();
        return result;
    }

    MorvicResult ApplyProfileWeightings(AnswerQuestionnaire_MorvicAudit audit)
    {
        // Has to be read before taggingVersion is overwritten below, since the stored version
        // decides whether this change costs something.
        var mustPay = campaignSongsProfile.IsOnLatestTaggingVersion();
        var currency = gameConfig.CommonCurrencies.MusicPreferenceChangeCurrency;
        if (mustPay && !featureFlags.MusicPreferenceChangeEnabled)
            return MorvicResult.CreateFail(
                ErrorCodes.CampaignSongs_ChangeUsingCurrencyDisabled, "Changing music pref using using currency is disabled.");
        if (mustPay && !userCurrencies.CanAfford(currency, 1))
            return MorvicResult.CreateFail(ErrorCodes.CampaignSongs_NotEnoughCurrencyToChangePreferences,
                "Not enough currency to change music preferences this version.");
        // The answers are checked before the currency is taken and the profile is changed, so a
        // wrong index or a missing answer costs nothing and leaves the old weights in place.
        var result = FindAnswers(audit, out var answered);
        if (!result.IsSuccessful) return result;

        if (mustPay) userCurrencies.TryDecrease(currency!, 1, null);
        var profile = campaignSongsProfile.Data;
        foreach ((var question, var chosen) in answered)
        {
            // Clears the tags of all the question's answers, not just the chosen ones, so that
            // weights from an earlier, different choice don't remain. A skipped question clears
            // its tags too and adds none.
            var tags = question.answers.SelectMany(answer => answer.weightingTagModifiers).Select(modifier => modifier.tag_id).ToHashSet();
            profile.weightingTags.RemoveAll(score => tags.Contains(score.tag_id));
            foreach ((var answer, var count) in chosen) ApplyWeightingScore(profile.weightingTags, answer, count);
        }
        profile.questionareAnsweredCount++;
        // Records the version that these answers were given for, which the price check relies on
        // the next time.
        profile.taggingVersion = campaignSongsConfig.taggingVersion;
        // Runs after the weights are complete, because the campaign order depends on them.
        campaignSongs.Cmd_ProfileWeightsChanged();
        // The cached cases still hold songs in the previous order.
        cases.ClearCaches();
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Chosen is empty if the question was skipped. Count tells how often the same answer index was
    /// sent.
    /// </summary>
    readonly record struct Answered(QuestionnaireQuestionTemplate Question, List<(QuestionnaireAnswerTemplate Answer, int Count)> Chosen);

    /// <summary>Collects the answers, question by question. Each answer leads to the next question.</summary>
    static MorvicResult FindAnswers(AnswerQuestionnaire_MorvicAudit audit, out List<Answered> answered)
    {
        answered = [];
        for (var question = audit.questionnaire!.firstQuestion; question != null && answered.Count < MostQuestions;)
        {
            List<(QuestionnaireAnswerTemplate Answer, int Count)> chosen = [];
            // A question without an entry in the audit is treated like one with an empty list,
            // that is, as skipped.
            var indexes = audit.answers.Find(answer => answer.question_id == question.id)?.answerIndexes ?? [];
            // Repeated indexes become one answer with a count, in the order of their first
            // appearance. The indexes 2, 0, 2 give answer 2 with count 2, then answer 0 with count
            // 1.
            foreach (var choice in indexes.GroupBy(index => index))
            {
                if (choice.Key < 0 || choice.Key >= question.answers.Length)
                    return MorvicResult.CreateFail(ErrorCodes.CampaignSongs_AnswerOutOfRange,
                        $"Answer out of range for question {question.idLabel} ({question.id}). "
                        + $"index {choice.Key} of count {question.answers.Length}");
                chosen.Add((question.answers[choice.Key], choice.Count()));
            }

            // A question may be skipped if it has a skip answer, which then serves to find the
            // next question.
            if (chosen.Count == 0 && question.SkipAnswerTemplate == null)
                return MorvicResult.CreateFail(
                    ErrorCodes.CampaignSongs_MissingAnswerWhereRequired, $"Answer missing for question {question.idLabel} ({question.id})");
            answered.Add(new(question, chosen));

            // The last distinct answer leads on, so for the indexes 2, 0, 2 it is answer 0. If it
            // names no next question, the question's multiple choice settings do.
            var next = (chosen.Count == 0 ? question.SkipAnswerTemplate : chosen[^1].Answer)?.nextQuestion
                ?? question.multiChoiceSettings?.NextQuestion;
            // A question that names itself as the next one ends the questionnaire, as does a
            // missing next question.
            question = next?.id == question.id ? null : next;
        }
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Applies an answer's weights to its tags. An answer that was chosen several times may weigh more. If several answers weigh a tag, the
    /// highest weight counts.
    /// </summary>
    static void ApplyWeightingScore(List<SongWeightingScore> weightingTags, QuestionnaireAnswerTemplate answer, int count)
    {
        foreach (var modifier in answer.weightingTagModifiers)
        {
            if (modifier is not { tag: { } tag, values3dp.Length: > 0 }) continue;
            // The count picks the weight, and counts beyond the list use its last value. With the
            // values 500 and 800, one choice weighs 500, and two or three weigh 800. GroupBy
            // yields no empty groups, so the count is at least 1 and the index never negative.
            var weight = modifier.values3dp[Math.Min(count, modifier.values3dp.Length) - 1];
            if (weightingTags.Find(score => score.tag_id == tag.id) is { } known) known.weight3dp = Math.Max(known.weight3dp, weight);
            else weightingTags.Add(new(tag.Root) { tag = tag, weight3dp = weight });
        }
    }
}
