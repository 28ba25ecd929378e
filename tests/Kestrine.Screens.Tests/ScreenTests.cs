using System.Collections;

namespace Kestrine.Screens.Tests;

/// <summary>The life of a screen, from the request for it until it has closed.</summary>
public sealed class ScreenTests : IDisposable
{
    readonly Stage stage = new(container =>
    {
        container.Bind<Signal<FtueTriggerEvent>>();
        container.Bind<PrefabsScene>().FromMethod(_ => new SceneObject("Prefabs", null, active: false).Add<PrefabsScene>());
    });
    readonly List<string> heard = [];

    public ScreenTests()
    {
        TemplateValues.RegisterAssembly(typeof(ScreenTests).Assembly);
        foreach (var type in (Type[])[typeof(Slow), typeof(First), typeof(Second), typeof(Third)])
            Assets.Provide(
                "test/" + type.Name,
                Template.Parse("test/" + type.Name, $"<Template id=\"test/{type.Name}\" at=\"fill\"><{type.Name}/></Template>"));
    }

    public void Dispose() => stage.Dispose();

    // A screen that needs one frame each to load, to open and to close.
    sealed class Slow : UIAnimationScreen
    {
        protected override IEnumerator InitialiseCoroutineInternal() { yield return null; }
    }

    sealed class First : UIDialog;
    sealed class Second : UIDialog;
    sealed class Third : UIDialog;

    ScreenDefinition Define<T>(
        int index = 0, ScreenPersistenceType persistence = ScreenPersistenceType.DestroyWhenContextDestroyed,
        ScreenLayer layer = ScreenLayer.Dialog) =>
        new(
            stage.Factory, typeof(T), new VantorAsset { id = "test/" + typeof(T).Name, name = typeof(T).Name }, layer, index,
            ScreenCreationType.CreateOnDemand, persistence);

    T Request<T>() where T : UIScreen
    {
        T? screen = null;
        stage.Screens.RequestScreen<T>(answer => screen = answer);
        Assert.True(stage.Until(() => screen));
        return screen!;
    }

    [Fact]
    public void A_screen_raises_its_lifecycle_events_in_order()
    {
        stage.Screens.AddScreen(Define<Slow>(layer: ScreenLayer.Top));
        var screen = Request<Slow>();
        screen.OnScreenEnter += _ => heard.Add("enter");
        screen.OnScreenClose += _ => heard.Add("close");
        screen.OnScreenTransitionBegin += _ => heard.Add("begin");
        screen.OnScreenTransitionEnd += _ => heard.Add("end " + screen.State);
        screen.OnScreenDestroy += _ => heard.Add("destroy");
        Assert.Equal((ScreenState.Inactive, false), (screen.State, screen.Object.Active));

        screen.Close(() => heard.Add("was closed"));
        screen.Enter(() => heard.Add("entered"));
        Assert.True(stage.Until(() => screen.State == ScreenState.TransitioningIn));
        // These calls are refused, and their callbacks never run.
        screen.Close(() => heard.Add("?"));
        screen.Enter(() => heard.Add("?"));
        Assert.True(stage.Until(screen.CanClose));
        screen.SetDestroyOnTransitionOut(true);
        screen.Close(() => heard.Add("closed"));
        Assert.Equal(ScreenState.TransitioningOut, screen.State);
        screen.Close(() => heard.Add("?"));
        Assert.True(stage.Until(() => screen.IsDestroyed));
        Assert.Equal(
            ["was closed", "enter", "begin", "entered", "end Active", "close", "begin", "end Inactive", "closed", "destroy"], heard);
        Assert.Equal(0, stage.Locker.Debug_GetLockCounter);
    }

    [Fact]
    public void A_tutorial_is_notified_before_a_screen_opens_and_can_keep_it_closed()
    {
        Assets.Provide(
            "test/First", Template.Parse("test/First", "<Template id=\"test/First\"><First ftueTriggerable=\"shop\"/></Template>"));
        stage.Screens.AddScreen(Define<First>());
        var screen = Request<First>();
        var isKeptAway = true;
        stage.Get<Signal<FtueTriggerEvent>>().Add(trigger =>
        {
            heard.Add($"{trigger.EventType} {trigger.TriggerId}");
            if (trigger.ResultOutput is { } result)
                result.ShouldCancelNormalFlow = isKeptAway;
        });
        screen.Enter(() => heard.Add("entered"));
        stage.Frames(5);
        Assert.Equal((ScreenState.Inactive, false), (screen.State, screen.Object.Active));
        Assert.False(stage.Canvas.ShowingDialogs);
        isKeptAway = false;
        screen.Enter(() => heard.Add("entered"));
        Assert.True(stage.Until(screen.CanClose));
        screen.Close();
        Assert.True(stage.Until(screen.CanEnter));
        Assert.Equal(["OnTriggerableTransitionIn shop", "OnTriggerableTransitionIn shop", "OnTriggerableEntered shop", "entered",
            "OnTriggerableLeft shop"], heard);
    }

    [Fact]
    public void A_dialog_opens_only_after_its_tutorial_and_stays_closed_if_the_tutorial_replaces_it()
    {
        Assets.Provide(
            "test/First", Template.Parse("test/First", "<Template id=\"test/First\"><First ftueTriggerable=\"shop\"/></Template>"));
        stage.Screens.AddScreen(Define<First>());
        var screen = Request<First>();
        var (isTaught, isKeptAway) = (false, false);
        stage.Get<Signal<FtueTriggerEvent>>().Add(trigger =>
        {
            if (trigger.ResultOutput is not { } result) return;
            result.ShouldCancelNormalFlow = isKeptAway;
            result.ActionRan = new([]) { Output_Coroutine = Routine.Start(Teach()) };
        });
        IEnumerator Teach() { while (!isTaught) yield return null; }

        var shown = stage.Canvas.StartRoutine(stage.Screens.ShowDialog<First>())!;
        stage.Frames(5);
        Assert.Equal((ScreenState.Inactive, false), (screen.State, shown.IsDone));
        isTaught = true;
        Assert.True(stage.Until(screen.CanClose));
        Assert.False(shown.IsDone);
        screen.Close();
        Assert.True(stage.Until(() => shown.IsDone));

        isKeptAway = true;
        shown = stage.Canvas.StartRoutine(stage.Factory.ShowUIDialog<First>(new VantorAsset { id = "test/First", name = "First" }))!;
        Assert.True(stage.Until(() => shown.IsDone));
    }

    [Fact]
    public void A_dialog_closed_through_its_coroutine_no_longer_counts_as_open()
    {
        stage.Screens.AddScreen(Define<First>());
        var dialog = Request<First>();
        dialog.Enter();
        Assert.True(stage.Until(dialog.CanClose));
        Assert.True(stage.Canvas.ShowingDialogs);
        Routine.Start(dialog.CloseCoroutine());
        Assert.True(stage.Until(dialog.CanEnter));
        Assert.False(stage.Canvas.ShowingDialogs);
    }

    [Fact]
    public void A_dialog_that_cannot_open_in_an_inactive_context_does_not_count_as_open()
    {
        stage.Screens.AddScreen(Define<First>());
        stage.Get<Signal<FtueTriggerEvent>>().Add(_ => { });
        var dialog = Request<First>();
        var context = ((Component)stage.Get<ICoroutineRunner>()).Object;
        context.Active = false;
        dialog.Enter();
        Assert.False(stage.Canvas.ShowingDialogs);
        context.Active = true;
        dialog.Enter();
        Assert.True(stage.Until(dialog.CanClose));
        Assert.True(stage.Canvas.ShowingDialogs);
        dialog.Close();
        Assert.True(stage.Until(dialog.CanEnter));
        Assert.False(stage.Canvas.ShowingDialogs);
    }

    [Fact]
    public void A_screen_that_already_exists_in_the_scene_is_available_at_once()
    {
        var holder = stage.Get<PrefabsScene>().Object;
        new SceneObject("Dialog", holder).Add<UIRect>().Object.Add<First>();
        new SceneObject("Screen", holder).Add<UIRect>().Object.Add<Slow>();
        stage.Screens.AddScreens([Define<First>() with { Asset = null },
            Define<Slow>(layer: ScreenLayer.Top) with { Asset = null, CreationType = ScreenCreationType.CreateWithContext }]);
        UIScreen? first = null, slow = null;
        stage.Screens.RequestScreen<First>(answer => first = answer);
        stage.Screens.RequestScreen<Slow>(answer => slow = answer);
        Assert.False(stage.Screens.HasScreensCurrentlyLoading);
        Assert.Equal((stage.Canvas.DialogLayer.Object, stage.Canvas.TopLayer.Object), (first!.Object.Parent, slow!.Object.Parent));
        Assert.False(first.Object.Active || slow.Object.Active);
        slow.Enter();
        Assert.True(stage.Until(slow.CanClose));
        Assert.False(stage.Factory.TryInstantiateScreenFromScenePrefab(typeof(First), ScreenLayer.Dialog, null));
    }

    [Fact]
    public void The_definition_of_a_screen_decides_when_the_screen_is_destroyed()
    {
        ScreenDefinition[] definitions =
        [
            Define<First>(), Define<Second>(persistence: ScreenPersistenceType.DestroyWhenContextDisabled),
            Define<Third>(persistence: ScreenPersistenceType.NeverPersist),
        ];
        stage.Screens.AddScreens(definitions);
        var (first, second, third) = (Request<First>(), Request<Second>(), Request<Third>());
        Assert.NotSame(third, Request<Third>());
        third.Enter();
        first.Enter();
        Assert.True(stage.Until(() => third.CanClose() && first.CanClose()));
        third.Close();
        Assert.True(stage.Until(() => third.IsDestroyed));

        var isLeft = false;
        IEnumerator Leave()
        {
            yield return stage.Screens.CloseAndDisableScreens(definitions);
            isLeft = true;
        }
        Routine.Start(Leave());
        Assert.True(stage.Until(() => isLeft && second.IsDestroyed));
        Assert.Equal((ScreenState.Inactive, false), (first.State, first.Object.Active));
        Assert.Same(first, Request<First>());
        Assert.NotSame(second, Request<Second>());

        stage.Screens.RemoveScreens(definitions);
        stage.Frames(2);
        Assert.True(first.IsDestroyed);
        stage.Screens.RequestScreen<First>(answer => Assert.Null(answer));
    }

    [Fact]
    public void The_wait_for_a_dialog_to_close_ends_even_if_the_dialog_is_destroyed_or_missing()
    {
        stage.Screens.AddScreens([Define<First>(), Define<Second>()]);
        Routine Show<T>() where T : UIDialog => stage.Canvas.StartRoutine(stage.Screens.ShowDialog<T>())!;

        var closed = Show<First>();
        Assert.True(stage.Until(() => Request<First>().State == ScreenState.Active));
        Assert.False(closed.IsDone);
        Request<First>().Close();
        Assert.True(stage.Until(() => closed.IsDone));

        var destroyed = Show<Second>();
        Assert.True(stage.Until(() => Request<Second>().State == ScreenState.Active));
        Request<Second>().Object.Destroy();
        Assert.True(stage.Until(() => destroyed.IsDone));
        Assert.False(stage.Canvas.ShowingDialogs);

        var missing = Show<Third>();
        Assert.True(stage.Until(() => missing.IsDone));
    }

    /// <summary>The first caller reads the dialog's result after the dialog has closed, and before it opens again.</summary>
    [Fact]
    public void A_routine_that_waits_for_a_dialog_to_close_continues_before_the_dialog_reopens()
    {
        stage.Screens.AddScreen(Define<First>());
        List<string> order = [];
        stage.Canvas.StartRoutine(ShowAgain());
        stage.Canvas.StartRoutine(Show("first"));
        for (var times = 1; times <= 2; times++)
        {
            Assert.True(stage.Until(() => Request<First>().State == ScreenState.Active));
            Request<First>().Close();
            Assert.True(stage.Until(() => order.Count >= 2 * times));
        }
        Assert.Equal(["first comes", "first went", "second comes", "second went"], order);

        // Shows the dialog a second time. This routine was started before the one that shows the dialog first, so it runs first in each
        // frame.
        IEnumerator ShowAgain()
        {
            while (order.Count == 0) yield return null;
            yield return Show("second");
        }

        IEnumerator Show(string who)
        {
            yield return stage.Screens.ShowDialog<First>(_ => order.Add(who + " comes"));
            order.Add(who + " went");
        }
    }

    [Fact]
    public void Open_dialogs_are_above_closed_ones_and_the_last_opened_dialog_is_on_top()
    {
        stage.Screens.AddScreens([Define<First>(3), Define<Second>(2), Define<Third>(1)]);
        var (first, second) = (Request<First>(), Request<Second>());
        string[] Order() => [.. stage.Canvas.DialogLayer.Object.Children.Select(dialog => dialog.Name)];
        Assert.Equal(["Second", "First"], Order());
        first.Enter();
        second.Enter();
        Assert.Equal(["First", "Second"], Order());
        Request<Third>();
        Assert.Equal(["Third", "First", "Second"], Order());
        Assert.True(stage.Canvas.HasOtherDialogsApartFrom(first));
    }
}
