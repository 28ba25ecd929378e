using Kestrine.Game.Start;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Tools;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Gallery.Scenes;

/// <summary>The pages of the Style tab, for a player who has won a few things. The last picture shows a single track skin.</summary>
public sealed class Customisations : Home
{
    int shown = -1;

    public override float Duration => 4;

    protected override void Prepare(DiContainer session)
    {
        var icons = Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons;
        foreach (var icon in icons[3..6]) session.Resolve<UserProfileIcons>()!.Cmd_AddUnlockedProfileIcon(icon);
        foreach (var card in session.Resolve<LiveOpsCallingCardsConfig>()!.CallingCards[2..9])
            session.Resolve<UserCallingCards>()!.Cmd_AddUnlockedCallingCard(card);
        foreach (var skin in Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins[1..4])
            session.Resolve<UserTrackSkins>()!.Cmd_AddUnlockedTrackSkin(skin);
        session.Resolve<UserRoosters>()!.Cmd_Add(UserProfileIcons.GetNewRoosterQueryFor(icons[4]));
    }

    public override void Build()
    {
        base.Build();
        Await(() => SceneObject.FindAll<PlaySongScreen>()[0].CanClose());
        var frontend = SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container;
        frontend.Resolve<ICoroutineRunner>()!.StartCoroutine(
            frontend.Resolve<MainMenuController>()!.StartFlow(MainMenuModel.Tab.Customisations));
        Await(() => SceneObject.FindAll<CustomisationsScreen>() is [var screen, ..] && screen.CanClose());
    }

    public override void Update(float time)
    {
        // Changes the page half a second before each picture of the film strip, so that all images have been loaded by then.
        if ((int)(time + 0.5f) == shown) return;
        shown = (int)(time + 0.5f);
        if (shown < 4)
            SceneObject.FindAll<CustomisationsScreen>()[0].GotoTab((CustomisationsScreen.CustomisationsScreenTab)((shown + 1) % 4 + 1));
        if (shown == 2)
            SceneObject.FindAll<CosmeticElement>().First(element => element.Label == "love").GetInChildren<UIButton>()!.OnTapped();
        if (shown == 4)
            SceneObject.FindAll<TrackSkinElement>().First(
                skin => skin.TrackSkinTemplate?.idLabel == "neon").GetInChildren<UIButton>()!.OnTapped();
    }
}
