using Kestrine.Screens.Accounts;
using Kestrine.Screens.Promotions;

namespace Gallery.Scenes;

/// <summary>The offer to sign in, and the question whether to use the profile picture from Facebook.</summary>
public class SigningIn : Home
{
    DiContainer menus = null!;

    public override float Duration => 2.4f;

    public override void Build()
    {
        base.Build();
        menus = SessionContext.Current!.Container.Resolve<Kestrine.Game.Start.ContextHolder>()!.FrontendContext!.Container;
        var offer = Config.GameConfig.PromoInterstitialTemplates
            .First(static template => template.interstitalActionTemplate is HYIDInterstitialActionTemplate);
        At(0, () => Routine.Start(menus.Resolve<VantorFactory>()!.ShowUIDialog<PromoInterstitialDialog>(
            offer.prefab, dialog => dialog.Setup(offer, static _ => { }))));
        At(1.3f, () =>
        {
            foreach (var dialog in SceneObject.FindAll<UIDialog>()) dialog.Object.DestroyNow();
            menus.Resolve<ScreenManager>()!.RequestDialog<UseFacebookProfilePictureDialog>();
        });
    }
}
