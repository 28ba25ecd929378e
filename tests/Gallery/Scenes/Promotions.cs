/*
 * Shows three dialogs in turn over the home screen that Home builds. Prepare adds two weighting
 * scores to the player's profile, and Build keeps the front end's container for Update to resolve
 * from. Update counts the opened dialogs in done, which sets both the next dialog and its time.
 */
using Kestrine.Rules.Songs;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Promotions;

namespace Gallery.Scenes;

/// <summary>
/// Two popups of the home screen: a gift for a returning player, and an announcement. Then the dialog for changing the player's taste.
/// </summary>
public sealed class Promotions : Home
{
    DiContainer menus = null!;
    int done;

    public override float Duration => 3.6f;

    protected override void Prepare(DiContainer session)
    {
        // The tags of all answers to the first question in one list. The indices 0 and 2 below
        // need at least three of them.
        var tastes = Config.GameConfig.QuestionnaireQuestions[0].answers.SelectMany(
            static answer => answer.weightingTagModifiers).ToArray();
        session.Resolve<UserCampaignSongsProfile>()!.WeightingScores.AddRange(
            [new(tastes[0].Root) { tag = tastes[0].tag, weight3dp = 1000 }, new(tastes[2].Root) { tag = tastes[2].tag, weight3dp = 1500 }]);
    }

    public override void Build()
    {
        base.Build();
        // Read only after base.Build(), since the front end's context must exist by then.
        menus = SessionContext.Current!.Container.Resolve<Kestrine.Game.Start.ContextHolder>()!.FrontendContext!.Container;
    }

    public override void Update(float time)
    {
        // Opens at 0.8, 2.0 and 3.2 seconds, so the last dialog has 0.4 seconds before the scene
        // ends.
        if (done == 3 || time < 0.8f + done * 1.2f) return;
        // Hides the earlier dialogs without closing them.
        foreach (var dialog in SceneObject.FindAll<UIDialog>()) dialog.Object.Active = false;
        var (screens, factory) = (menus.Resolve<ScreenManager>()!, menus.Resolve<VantorFactory>()!);
        Routine.Start(done++ switch
        {
            0 => screens.ShowDialog<ReactivationBundleDialog>(dialog => dialog.Setup(Config.GameConfig.ReactivationBundles[0], null)),
            1 => factory.ShowUIDialog<PromoInterstitialDialog>(Config.GameConfig.PromoInterstitialSettings.defaultDialogPrefab,
                dialog => dialog.Setup(Config.GameConfig.PromoInterstitialTemplates[0], static _ => { })),
            _ => screens.ShowDialog<ChangeMusicPreferenceDialog>(),
        });
    }
}
