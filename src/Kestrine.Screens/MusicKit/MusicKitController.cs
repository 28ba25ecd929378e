/*
 * Holds the services that the whole controller shares, and offers sign-in and a text report next
 * to the sync. Initialise connects the API to the token provider during injection. The report is
 * built by Gather, which asks for the storefront, then the list of playlists, then each playlist
 * in turn, and hands over the text once at the end.
 */
using System.Collections;
using System.Globalization;
using System.Text;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.MusicKit;

/// <summary>Keeps a playlist at the player's music service, with the songs that they like in the game.</summary>
public sealed partial class MusicKitController
{
    [Inject] readonly IMusicKitAPI musicKitApi = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly UserMusicKit userMusicKit = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly MusicKitStatus musicKitStatus = null!;
    [Inject] readonly MusicKitLog log = null!;

    public IMusicKitAPI MusicKitApi => musicKitApi;

    /// <summary>
    /// Reads two injected fields, so they must be set before this runs. The API gets a method
    /// instead of a token, so it can ask again later and the provider decides whether its stored
    /// token will do.
    /// </summary>
    [Inject]
    void Initialise(MusicKitDeveloperTokenProvider developerTokenProvider) =>
        musicKitApi.Initialise(new(coroutineRunner, developerTokenProvider.RequestDeveloperToken));

    public void SignIn(Action<MusicKitResult>? onComplete) => musicKitApi.SignIn(onComplete);

    /// <summary>Describes the player's storefront and all their playlists as text.</summary>
    public void GatherMusicKitInformation(Action<string>? callback) => coroutineRunner.StartCoroutine(Gather(callback));

    IEnumerator Gather(Action<string>? callback)
    {
        StringBuilder text = new("----- MusicKit Information -----\n");
        yield return musicKitApi.GetStorefront(result =>
        {
            if (result is { Success: true, SingleResult: { } own }) text.Append(own).Append('\n');
        });

        IReadOnlyList<Playlist> playlists = [];
        yield return musicKitApi.GetPlaylists(result =>
        {
            // Takes whatever data arrived, without looking at Success. If there is none, the list
            // stays empty and the report shows count=0.
            if (result.Response?.data != null) playlists = result.Results;
        });

        text.Append(CultureInfo.InvariantCulture, $"--- playlists count={playlists.Count} ---\n");
        foreach (var (i, playlist) in playlists.Index()) text.Append(CultureInfo.InvariantCulture, $"{i} - {playlist}\n");
        text.Append("--- playlist details ---\n");
        foreach (var (i, playlist) in playlists.Index())
            yield return musicKitApi.GetPlaylist(playlist.id!, result =>
            {
                // A failed request only leaves out its line. The number is the one from the list
                // above, so if the second of three playlists fails, the details show 0 and 2.
                if (result is { Success: true, SingleResult: { } whole }) text.Append(CultureInfo.InvariantCulture, $"{i} - {whole}\n");
            });

        callback?.Invoke(text.ToString());
    }
}
