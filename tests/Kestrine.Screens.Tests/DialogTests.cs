using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Tests;

public sealed class DialogTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    ScreenDefinition Define<T>(string asset, ScreenPersistenceType persistence = ScreenPersistenceType.DestroyWhenContextDestroyed) =>
        new(
            stage.Factory, typeof(T), new VantorAsset { id = asset, name = asset }, ScreenLayer.Dialog, 1,
            ScreenCreationType.CreateOnDemand, persistence);

    [Fact]
    public void A_dialog_opens_with_translated_texts_and_a_tap_closes_it()
    {
        stage.Screens.AddScreen(Define<InfoPopupDialog>("screens/popups/info_popup_dialog"));
        InfoPopupDialog? dialog = null;
        stage.Screens.RequestScreen<InfoPopupDialog>(loaded =>
        {
            dialog = loaded;
            dialog!.Setup(Lang.Config.GetTranslationById("hello"), Lang.Config.GetTranslationById("english-only"));
            dialog.Enter();
        });
        Assert.True(stage.Locker.Locked);
        Assert.True(stage.Until(() => dialog is { State: ScreenState.Active }));
        Assert.False(stage.Locker.Locked);
        var texts = dialog!.GetAllInChildren<TamberText>();
        Assert.Equal(["Hello", "Only here", "OK"], texts.Select(text => text.Text));

        Lang.Language = "de";
        stage.Get<Signal<LocalisationChangedEvent>>().Dispatch(new(null));
        Assert.Equal(["Hallo", "Only here", "Gut"], texts.Select(text => text.Text));

        stage.Tap(dialog.GetInChildren<UIButton>()!);
        Assert.True(stage.Until(() => dialog.State == ScreenState.Inactive));
        Assert.False(dialog.Object.Active);
        Assert.False(stage.Canvas.ShowingDialogs);
    }

    sealed class Simple : BaseDialog;

    [Fact]
    public void A_simple_dialog_fades_in_and_is_destroyed_after_it_has_faded_out()
    {
        var heard = new List<string>();
        var dialog = stage.Factory.AddComponent<Simple>(new SceneObject("Simple", stage.Canvas.DialogLayer.Object));
        var group = dialog.Object.Add<CanvasGroup>();
        group.Interactable = false;
        dialog.SetAfterTransitionIn(() => heard.Add("after"));
        dialog.TransitionDialogIn(() => heard.Add("in"));
        Assert.InRange(group.Alpha, 0, 0.1f);
        Assert.True(stage.Until(() => heard.Count == 2));
        Assert.Equal((1, true), (group.Alpha, group.Interactable));

        dialog.CloseFromEscKey();
        Assert.False(dialog.Closing);
        dialog.Close(() => heard.Add("closed"));
        dialog.Close(() => heard.Add("closed too"));
        Assert.True(stage.Until(() => dialog.IsDestroyed));
        Assert.Equal(["in", "after", "closed", "closed too"], heard);
    }

    [Fact]
    public void A_simple_dialog_closes_even_while_it_is_hidden()
    {
        var dialog = stage.Factory.AddComponent<Simple>(new SceneObject("Simple", stage.Canvas.DialogLayer.Object));
        var isClosed = false;
        dialog.Object.Active = false;
        dialog.Close(() => isClosed = true);
        Assert.True(isClosed);
        Assert.True(stage.Until(() => dialog.IsDestroyed));
    }

    [Fact]
    public void A_simple_dialog_closed_while_it_opens_does_not_flash()
    {
        var dialog = stage.Factory.AddComponent<Simple>(new SceneObject("Simple", stage.Canvas.DialogLayer.Object));
        var group = dialog.Object.Add<CanvasGroup>();
        dialog.TransitionIn();
        Assert.True(stage.Until(() => group.Alpha > 0.2f));
        var seen = group.Alpha;
        dialog.Close();
        Assert.Equal(seen, group.Alpha);
        Assert.True(stage.Until(() => dialog.IsDestroyed));
    }
}
