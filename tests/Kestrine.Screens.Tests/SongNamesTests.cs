/*
 * Fills a card from each template with every distinct song of the configuration and lists the
 * labels whose text needs more room than they have. Failures are collected, so one run names them
 * all.
 */
using Kestrine.Game.Widgets.Songs;
using Vantor;

namespace Kestrine.Screens.Tests;

public sealed class SongNamesTests : MenusTest
{
    /// <summary>None of these templates' labels can become wider: something else is beside the label, or the card ends there.</summary>
    [Theory]
    [InlineData("profile/song", "Title", "Artist")]
    [InlineData("showdown/leaderboard_dialog", "Name", "Artist")]
    [InlineData("showdown/panel", "Name", "Artist")]
    [InlineData("first_run/ftue_select_song_element", "Title", "Artist")]
    public void The_longest_song_names_fit_into_their_labels(string template, params string[] names)
    {
        var card = Assets.Load<Template>("screens/" + template)!.Original.GetInChildren<SongInfoElement>(includeInactive: true)!;
        var size = card.Rect.Area.Size;
        var info = Menus<VantorFactory>().InstantiateFromPrefab(card, Session<GameCanvas>().TopLayer.Object)!;
        // With both anchors on one point, SizeDelta alone sets the size, and the card keeps its
        // template's size under the new parent.
        info.Rect.AnchorMin = info.Rect.AnchorMax = new(0.5f);
        info.Rect.SizeDelta = size;
        info.Object.Active = true;
        List<string> tooLong = [];
        foreach (var song in Config.SongConfig.Beatmaps.DistinctBy(static beatmap => beatmap.Song))
        {
            info.Setup(song);
            foreach (var label in info.GetAllInChildren<TamberText>().Where(label => names.Contains(label.Name)))
            {
                // Automatic sizing is switched off to measure at the size really drawn, then
                // restored so that the next song starts from the same largest size.
                var largest = label.FontSize;
                (label.FontSize, label.AutoSize) = (label.DrawnFontSize, false);
                // Wrapped text is limited in width and can only overflow in height; other text is
                // measured on one endless line.
                var (text, room) = (label.PreferredTextSize(label.Wrap ? label.Rect.Width : float.PositiveInfinity), label.Rect.Area.Size);
                if (text.X > room.X + 1 || text.Y > room.Y + 1) tooLong.Add($"{label.Text}: {text} in {room}");
                (label.FontSize, label.AutoSize) = (largest, true);
            }
        }
        Assert.Empty(tooLong);
    }
}
