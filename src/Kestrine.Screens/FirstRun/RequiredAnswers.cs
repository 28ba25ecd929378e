namespace Kestrine.Screens.FirstRun;

static class RequiredAnswers
{
    /// <summary>
    /// The rules go from question to question as the answers lead, and refuse them all where one is missing that can't be left out. Whoever
    /// was never asked couldn't give it, and a new player would stay without songs: so its first answer stands in.
    /// </summary>
    public static AnswerQuestionnaire_MorvicAudit WithRequiredAnswers(this AnswerQuestionnaire_MorvicAudit audit)
    {
        HashSet<QuestionnaireQuestionTemplate> seen = [];
        for (var question = audit.questionnaire?.firstQuestion; question != null && seen.Add(question);)
        {
            var given = audit.answers.Find(answer => answer.question == question);
            if (given == null && question is { SkipAnswerTemplate: null, answers.Length: > 0 })
                audit.answers.Add(given = new(audit.Root) { question = question, answerIndexes = [0] });
            var last = given == null ? question.SkipAnswerTemplate : question.answers[given.answerIndexes.Distinct().Last()];
            question = last?.nextQuestion ?? question.multiChoiceSettings?.NextQuestion;
        }
        return audit;
    }
}
