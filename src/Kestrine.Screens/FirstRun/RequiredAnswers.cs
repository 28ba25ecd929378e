namespace Kestrine.Screens.FirstRun;

static class RequiredAnswers
{
    /// <summary>
    /// Adds the first of the possible answers for each required question that the player was never asked. If a required answer is missing,
    /// the rules refuse all answers, and a new player would have no songs.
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
