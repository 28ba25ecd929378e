/*
 * Answers a ShowInfoPopup event by requesting the information dialog and passing it the event's
 * title and description.
 */
namespace Kestrine.Screens.Popups;

public sealed class ShowInfoPopupCommand : EventBusCommand<ShowInfoPopup>
{
    [Inject] readonly ScreenManager screenManager = null!;

    protected override void Execute(ShowInfoPopup asked) => screenManager.RequestDialog<InfoPopupDialog>(
        dialog => dialog.Setup(asked.PopupText.TitleLoc, asked.PopupText.DescriptionLoc));
}
