using Kestrine.Game.Commands;
using Kestrine.Game.Tutorials;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tutorials;

namespace Gallery.Scenes;

/// <summary>A tutorial that the home screen shows after the first songs.</summary>
public class Lessons : Homecoming
{
    bool isClosed;

    public override float Duration => 3;

    protected override void Prepare(DiContainer session)
    {
        var song = session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        for (var i = 0; i < 2; i++) PlayAndSeeRewards(session, song, 0.3);
    }

    public override void Update(float time)
    {
        if (isClosed || time < 1.5f || SceneObject.FindAll<TutorialPopupBubbleUi>() is not [var bubble, ..]) return;
        isClosed = true;
        bubble.Close(() =>
            SessionContext.Current!.Container.Resolve<Signal<FtueTriggerEvent>>()!.Dispatch(new(FtueTriggerEventType.OnMainMenuActive)));
    }
}

/// <summary>The tutorial that explains how to play, before the first song.</summary>
public class HowToPlay : GalleryScene
{
    public override float Duration => 3;

    public override void Build() => GameStart.Begin().Resolve<ActionsSystem>()!.Run(ActionRequest.FromActions(
        Config.GameConfig.FtueTriggers.First(static trigger => trigger.idLabel == "how-to-play").actions));
}

/// <summary>The tutorial that explains how to play, in German, Japanese and Arabic.</summary>
public sealed class HowToPlayInLanguages : HowToPlay
{
    public override void Update(float time) => LessonsInLanguages.ChangeLanguage(time);
}

/// <summary>The tutorial that the home screen shows after the first songs, in German, Japanese and Arabic.</summary>
public sealed class LessonsInLanguages : Lessons
{
    static readonly string[] languages = ["de", "ja", "ar"];

    public override void Update(float time) => ChangeLanguage(time);

    internal static void ChangeLanguage(float time)
    {
        var language = languages[Math.Min((int)(time + 0.1f), languages.Length - 1)];
        if (Lang.Language == language) return;
        Lang.Language = Vantor.Text.Font.Language = language;
        AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
    }
}

/// <summary>Two tutorials of the home screen: where to tap to play, and what harder songs are worth.</summary>
public sealed class FirstLessons : Home
{
    int shown;

    public override float Duration => 3;

    public override void Update(float time)
    {
        if (shown == 2 || time < 0.8f + shown * 1.2f) return;
        foreach (var popup in SceneObject.FindAll<Kestrine.Screens.Tutorials.TutorialPopupBubbleUi>()) popup.Close();
        var lesson = Config.GameConfig.FtueTriggers.First(
            trigger => trigger.idLabel == (shown == 0 ? "where-to-play" : "first-harder-song"));
        SessionContext.Current!.Container.Resolve<ActionsSystem>()!.Run(ActionRequest.FromActions([lesson.actions[^1]]));
        shown++;
    }
}

/// <summary>The home screen after the very first song, whose stars unlock the record boxes.</summary>
public class BoxesOpen : Home
{
    public override float Duration => 8;

    protected override bool HasBoxes => false;
    protected virtual double Score => 0.6;

    protected override void Prepare(DiContainer session) =>
        Homecoming.Play(session.Resolve<IMorvicClient>()!, session.Resolve<UserBeatmaps>()!.Songs[0].template!, Score);
}

/// <summary>The home screen after a first song with five stars, which unlock the league as well as the record boxes.</summary>
public sealed class BoxesAndLeagueOpen : BoxesOpen
{
    public override float Duration => 10;

    protected override double Score => 0.97;
}

/// <summary>The home screen when the player has enough stars for the league. A tutorial shows where it is.</summary>
public sealed class LeagueOpens : Home
{
    public override float Duration => 7;

    protected override void Prepare(DiContainer session) =>
        Homecoming.PlayAndSeeRewards(session, session.Resolve<UserBeatmaps>()!.Songs[0].template!, 0.97);
}

/// <summary>The announcement that the collection is unlocked, with some of its songs.</summary>
public sealed class CollectionOpens : Home
{
    public CollectionOpens() => At(0.8f, static () => SessionContext.Current!.Container.Resolve<ActionsSystem>()!.Run(
        ActionRequest.FromActions([new ShowFeatureUnlockedDialogAction(Config.GameConfig.Root) { unlockedCollection = true }])));

    public override float Duration => 3;
}
