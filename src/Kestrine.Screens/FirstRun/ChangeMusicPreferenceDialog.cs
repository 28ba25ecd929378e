using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.FirstRun;

/// <summary>
/// Shows which music the player likes. They can change this a limited number of times, which also changes the order of the songs to come.
/// </summary>
public sealed class ChangeMusicPreferenceDialog : UIDialog
{
    [Inject] readonly UserCampaignSongsProfile userCampaignSongsProfile = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly QuestionnaireController questionnaireController = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly Signal<RestartEvent> restartSignal = null!;
    [Inject(Optional = true)] readonly CommsBootstrap? comms = null;

    [Authored] QuestionnaireAnswerElement answerPrefab = null!;
    [Authored] UIButton[] backButtons = [];
    [Authored] UIButton changePreferencesButton = null!;
    [Authored] TamberText? descTextWithCount = null;
    /// <summary>Shown if there are no answers.</summary>
    [Authored] SceneObject? noPreferences = null;

    OptionsUiSettings Settings => gameConfig!.OptionsUiSettings;

    [Inject]
    void Listen()
    {
        AddExits(backButtons);
        changePreferencesButton.AddListener(() => coroutineRunner.StartCoroutine(questionnaireController.Show(
            Settings.MusicPreferenceQuestionnaire, () => coroutineRunner.StartCoroutine(Restart()))));
    }

    protected override void OnStarted()
    {
        answerPrefab.Object.Active = true;
        foreach (var score in userCampaignSongsProfile.WeightingScores.OrderByDescending(static score => score.weight3dp))
            foreach (var answer in Settings.ChangeMusicPreferenceDialogQuestion?.answers ?? [])
            {
                if (!answer.weightingTagModifiers.Any(modifier => modifier.tag_id == score.tag_id)) continue;
                var element = vantorFactory.InstantiateFromPrefab(answerPrefab, answerPrefab.Object.Parent)!;
                element.Setup(answer);
                element.SetSelected(score.weight3dp >= Settings.MusicPreferenceWeight3dpThresholdForSuperLike ? 2 : 1);
                if (noPreferences) noPreferences.Active = false;
            }
        answerPrefab.Object.Active = false;
    }

    protected override IEnumerator TransitionIn()
    {
        var changes = userCampaignSongsProfile.GetNumberOfChangesLeftForDisplay(userCurrencies.MusicPreferenceChangeCurrencyAmount);
        if (descTextWithCount)
            descTextWithCount.SetLoc(TamberLang.GetTranslator("change-music-preference-dialog-description").Bind("count", changes));
        changePreferencesButton.Interactable = changes > 0;
        return base.TransitionIn();
    }

    /// <summary>
    /// Restarts the game as soon as the server knows the new preferences, since many screens still contain songs for the old preferences.
    /// The wait needs no timeout, since the connection has its own.
    /// </summary>
    IEnumerator Restart()
    {
        comms?.FlushServicesAndComms();
        while (morvicClient.WaitingForRpcResult || comms is { IsBusy: true }) yield return null;
        restartSignal.Dispatch(default);
    }
}
