using Kestrine.Screens.Totaliser;

[assembly: Feature<TotaliserFeature>]

namespace Kestrine.Screens.Totaliser;

/// <summary>Weekend tours: notes of a few songs carry points, and points reach rewards.</summary>
public sealed class TotaliserFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container) => container.Bind<LiveOpsTotaliserEventsFrontEnd>();

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<TotaliserEvent_MainDialog>("screens/totaliser/main_dialog");
        screens.AddDialog<TotaliserEvent_SwapSongDialog>("screens/totaliser/swap_song_dialog");
        screens.AddDialog<TotaliserEvent_RefreshSongsConfirmationDlg>("screens/totaliser/refresh_songs_dialog");
        screens.AddDialog<TotaliserEvent_InfoDialog>("screens/totaliser/info_dialog");
        screens.AddDialog<TotaliserEvent_EndedDialog>("screens/totaliser/ended_dialog");
        screens.AddDialog<TotaliserEvent_BoostBundleDialog>("screens/totaliser/boost_bundle_dialog");
    }
}
