using System.Collections;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Tests;

public sealed class InputLockTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    // A dialog that takes some frames to load, to open and to close.
    abstract class SlowDialog : UIDialog
    {
        protected override IEnumerator InitialiseCoroutineInternal() => Wait(3);
        protected override IEnumerator TransitionIn() => Wait(5);
        protected override IEnumerator TransitionOut() => Wait(4);

        static IEnumerator Wait(int frames)
        {
            for (var i = 0; i < frames; i++) yield return null;
        }
    }

    sealed class SlowA : SlowDialog;
    sealed class SlowB : SlowDialog;
    sealed class SlowC : SlowDialog;

    ScreenDefinition Define(Type type, ScreenPersistenceType persistence) => new(
        stage.Factory, type, new VantorAsset { id = "test/" + type.Name }, ScreenLayer.Dialog, 1,
        ScreenCreationType.CreateOnDemand, persistence);

    [Theory]
    [InlineData(1), InlineData(2), InlineData(3), InlineData(4), InlineData(5), InlineData(6), InlineData(7), InlineData(8)]
    public void Input_is_unlocked_again_even_if_screens_are_closed_or_destroyed_at_any_moment(int seed)
    {
        ScreenDefinition[] definitions =
        [
            Define(
                typeof(SlowA),
                ScreenPersistenceType.DestroyWhenContextDestroyed), Define(typeof(SlowB), ScreenPersistenceType.NeverPersist),
            Define(typeof(SlowC), ScreenPersistenceType.DestroyWhenContextDisabled),
        ];
        foreach (var type in (Type[])[typeof(SlowA), typeof(SlowB), typeof(SlowC)])
            Assets.Provide(
                "test/" + type.Name,
                Template.Parse("test/" + type.Name, $"<Template id=\"test/{type.Name}\" at=\"fill\"><{type.Name}/></Template>"));
        stage.Screens.AddScreens(definitions);

        var random = new Random(seed);
        for (var step = 0; step < 200; step++)
        {
            var screens = stage.Canvas.Screens.ToArray();
            var any = screens.Length > 0 ? screens[random.Next(screens.Length)] : null;
            switch (random.Next(8))
            {
                case 0: stage.Screens.RequestDialog<SlowA>(); break;
                case 1: stage.Screens.RequestDialog<SlowB>(); break;
                case 2: stage.Screens.RequestDialog<SlowC>(); break;
                case 3 when any: any.Close(); break;
                case 4 when any: any.Object.Destroy(); break;
                case 5: Routine.Start(stage.Screens.CloseAndDisableScreens(definitions)); break;
                case 6: stage.Screens.DestroyScreen(definitions[random.Next(3)].Type); break;
                case 7: stage.Locker.ForceUnlock(); stage.Frames(random.Next(3)); stage.Locker.ResumeLock(); break;
            }
            stage.Frames(random.Next(4));
        }
        Assert.True(stage.Until(() => stage.Locker.Debug_GetLockCounter == 0 && !stage.Screens.HasScreensCurrentlyLoading));
        stage.Frames(40);
        Assert.Empty(stage.Locker.Debug_GetLockIds);

        foreach (var screen in stage.Canvas.Screens.ToArray()) screen.Object.Destroy();
        stage.Screens.AddScreen(
            new(stage.Factory, typeof(InfoPopupDialog), new VantorAsset { id = "screens/popups/info_popup_dialog" }, ScreenLayer.Dialog, 9,
            ScreenCreationType.CreateOnDemand, ScreenPersistenceType.NeverPersist));
        InfoPopupDialog? dialog = null;
        stage.Screens.RequestScreen<InfoPopupDialog>(loaded => (dialog = loaded!).Enter());
        Assert.True(stage.Until(() => dialog is { State: ScreenState.Active }));
        stage.Tap(dialog!.GetInChildren<UIButton>()!);
        Assert.True(stage.Until(() => !dialog || dialog.State == ScreenState.Inactive));
    }

    [Fact]
    public void Locks_can_be_nested_and_an_ended_lock_cannot_be_resumed()
    {
        var changes = new List<bool>();
        stage.Get<EventBus>().AddListener<InteractionLockStateChanged>(change => changes.Add(change.LockEnabled));
        var locker = stage.Locker;
        locker.BeginLock("a");
        locker.BeginLock();
        locker.EndLock("a");
        Assert.Equal([true], changes);
        locker.EndLock();
        Assert.Equal([true, false], changes);

        locker.BeginLock("b");
        locker.ForceUnlock();
        Assert.False(locker.Locked);
        locker.EndLock("b");
        locker.BeginLock("c");
        Assert.True(locker.Locked);
        locker.EndLock("c");
        locker.ResumeLock();
        Assert.True(stage.Get<Vantor.UI.EventDispatcher>().Enabled);
        locker.EndLock();
        Assert.Equal(0, locker.Debug_GetLockCounter);

        // A restart ends the forced unlock, since the code that would have resumed the lock is gone.
        locker.BeginLock();
        locker.ForceUnlock();
        locker.EndLock();
        locker.Reset();
        locker.BeginLock();
        Assert.True(locker.Locked);
    }

    [Fact]
    public void Code_that_ends_a_lock_from_before_a_restart_does_not_end_a_newer_lock()
    {
        var locker = stage.Locker;
        locker.BeginLock("loading screen");
        locker.Reset();
        locker.BeginLock("popup");
        locker.EndLock("loading screen");
        Assert.True(locker.Locked);
        locker.EndLock("popup");
        Assert.False(locker.Locked);

        locker.BeginLock("loading screen");
        locker.EndLock("loading screen");
        Assert.False(locker.Locked);
    }

    [Fact]
    public void Every_request_for_a_screen_is_answered_even_if_the_screen_cannot_be_loaded()
    {
        var answers = new List<UIScreen?>();
        stage.Screens.RequestScreen<SlowA>(answers.Add);
        Assert.Equal([null], answers);

        stage.Screens.AddScreen(Define(typeof(SlowA), ScreenPersistenceType.DestroyWhenContextDestroyed) with { Asset = null });
        stage.Screens.AddScreen(Define(typeof(SlowB), ScreenPersistenceType.DestroyWhenContextDestroyed));
        stage.Screens.RequestScreen<SlowA>(answers.Add);
        stage.Screens.RequestScreen<SlowB>(answers.Add);
        stage.Screens.RequestScreen<SlowB>(answers.Add);
        Assert.True(stage.Until(() => answers.Count == 4 && !stage.Screens.HasScreensCurrentlyLoading));
        Assert.All(answers, Assert.Null);
        Assert.False(stage.Locker.Locked);
    }
}
