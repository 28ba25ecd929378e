namespace Kestrine.Screens.FirstRun;

static class RequiredAnswers
{
    /// <summary>
    /// Adds the first answer to each required question that the player was never asked. The rules follow the answers from question to
    /// question, and refuse all of them if a required one is missing: a new player would stay without songs.
    /// </summary>
    public static AnswerQuestionnaire_MorvicAudit WithRequiredAnswers(this AnswerQuestionnaire_MorvicAudit audit)
    {
        HashSet<QuestionnaireQuestionTemplate> seen = [];
        for (var question = audit.questionnaire?.firstQuestion; question != null && seen.Add(question);)
        {
            var given = audit.answers.Find(answer => answer.question == question);
            if (given == null && question is { SkipAnswerTemplate: null, answers.Length: > 0 })
            {
                given = new(audit.Root) { question = question, answerIndexes = [0] };
                audit.answers.Add(given);
            }
            var last = given == null ? question.SkipAnswerTemplate : question.answers[given.answerIndexes.Distinct().Last()];
            question = last?.nextQuestion ?? question.multiChoiceSettings?.NextQuestion;
        }
        return audit;
    }
}
