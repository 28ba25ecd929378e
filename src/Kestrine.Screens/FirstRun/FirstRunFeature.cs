/*
 * Registers the first-run classes: the questionnaire and the action runners for the session, the
 * free song and name flows for the frontend, and the dialogs that these open.
 */
using Kestrine.Game.Tutorials;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PlayerName;

[assembly: Feature<FirstRunFeature>]

namespace Kestrine.Screens.FirstRun;

/// <summary>What a new player sees before the menus.</summary>
public sealed class FirstRunFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<QuestionnaireController>().Lazy();
        container.Bind<FirstRunBackdrop>().Lazy();
        // Runners are found through this collection, so a runner for a new action has to be added
        // to it too.
        container.BindCollection<IActionRunner>().From<ShowQuestionnaireActionRunner>();
        container.BindCollection<IActionRunner>().From<ShowFtueSelectSongActionRunner>();
    }

    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<FreeSongChoice>().AndCollection<IHomePopup>();
        container.Bind<CreateProfileScreenModel>();
        container.Bind<CreateProfileScreenController>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        // Destroyed with the context, at which CreateProfileScreenController also ends its flow.
        screens.AddDialog<CreateProfileScreen>(templates.CreateProfileScreen, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<ChangeMusicPreferenceDialog>(templates.ChangeMusicPreferencesDialog, ScreenPersistenceType.NeverPersist);
        // Registered by its asset path, which has to change here if the asset moves.
        screens.AddDialog<FreeSongChoicePromoScreen>("screens/first_run/free_song_choice", ScreenPersistenceType.NeverPersist);
    }
}
