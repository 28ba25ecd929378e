/*
 * Starts a whole game session, gives the player a box whose countdown runs, and goes to the main
 * menu. Build waits there until the home screen can be closed, and only then schedules the request
 * for the permission dialog. A subclass changes the language by overriding Language.
 */
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Screens.Reminders;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>The question whether the game may send a notification when a box is ready.</summary>
public class Reminders : GalleryScene
{
    /// <summary>
    /// Null keeps the language that is set after the session has begun.
    /// </summary>
    protected virtual string? Language => null;

    public override float Duration => 1.5f;

    public override void Build()
    {
        MorvicEnvironment.IsDebug = true;
        var session = GameStart.Begin();
        // Set after the session begins but before the menu is requested, so that the screens are
        // created in this language.
        if (Language != null) Lang.Language = Language;
        var client = session.Resolve<IMorvicClient>()!;
        var root = Config.GameConfig.Root;
        // No slot is named here, so longvalue1 keeps its default of 0. The countdown below
        // therefore uses the first slot.
        client.Execute(new Cheat_MorvicAudit(root)
        {
            cheat = CheatType.ForceGachaBox,
            value1 = (int)Array.Find(Config.GameConfig.GachaBoxTemplates, static box => box.idLabel == "song")!.id,
        });
        client.Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(root)
        {
            slotTemplate = session.Resolve<CampaignGachaBoxesSystem>()!.GetActiveSlots()[0].template,
        });
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        // The list pattern also covers the time before the screen exists: an empty result just
        // keeps the wait going.
        Await(static () => SceneObject.FindAll<Kestrine.Screens.Home.PlaySongScreen>() is [var home, ..] && home.CanClose());
        At(0, static () => AppContext.Instance.Container.Resolve<ScreenManager>()!.RequestDialog<PushNotificationPermissionDialog>());
    }
}

public sealed class RemindersArabic : Reminders
{
    protected override string? Language => "ar";
}
