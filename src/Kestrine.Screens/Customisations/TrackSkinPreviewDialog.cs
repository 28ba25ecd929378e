using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Customisations;

/// <summary>
/// Shows a track skin as it looks in a play. If the player owns it, they can put it on: for all songs, or for those of one genre.
/// </summary>
public sealed class TrackSkinPreviewDialog : UIDialog
{
    public enum PreviewSource { customisationsScreen, rewardFlow, totaliserEvent }

    const float TimeToSeeItWorn = 0.5f;

    [Inject] readonly UserTrackSkins userTrackSkins = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly FtueBubbleTexts bubbleTexts = null!;

    /// <summary>The left button leads back, the right one continues with the rewards. One button may serve as both.</summary>
    [Authored] UIButton closeBtnLeft = null!, closeBtnRight = null!;
    [Authored] UIButton equipBtn = null!;
    [Authored] TrackSkinPreviewUI previewUI = null!;
    /// <summary>States: "equipped", "owned", "ownedNotEquipped", "notOwned".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] FlowMotion? equipFeedbackMotion = null;
    [Authored] TamberText skinNameLabel = null!, skinGenreLabel = null!;
    [Authored] SongTagElement? trackSkinGenreElement = null;
    [Authored] string genreLabelLoc = "trackskin-preview-genre";

    PreviewSource previewSource;
    SongGenreTemplate? genreTemplate;
    LiveOpsTrackSkinTemplate selectedSkin = null!;
    LiveOpsTrackSkinTemplate? initialSkin;
    Action? onClosedCallback, selectedCallback;

    [Inject]
    void Listen()
    {
        AddExits(new[] { closeBtnLeft, closeBtnRight }.Distinct());
        equipBtn.AddListener(() =>
        {
            if (CanClose()) StartRoutine(Equip());
        });
    }

    /// <param name="genre">The genre whose songs get the skin. Null for all songs.</param>
    /// <param name="shown">The skin that is shown first. Null for the one that is worn.</param>
    /// <param name="onSelected">Called if the player leaves while a skin is shown that they don't wear.</param>
    public void Setup(
        PreviewSource source, SongGenreTemplate? genre, LiveOpsTrackSkinTemplate? shown, Action? onCloseCallback = null,
        Action? onSelected = null)
    {
        previewSource = source;
        var closeBtn = source == PreviewSource.rewardFlow ? closeBtnRight : closeBtnLeft;
        closeBtnLeft.Object.Active = closeBtnLeft == closeBtn;
        closeBtnRight.Object.Active = closeBtnRight == closeBtn;
        var worn = userTrackSkins.GetSelectedTrackSkinForGenre(genre) ?? userTrackSkins.GetDefaultTrackSkinTemplate();
        if ((shown ?? worn) is not { } skin) return;
        initialSkin = worn;
        onClosedCallback = onCloseCallback;
        selectedCallback = onSelected;
        SelectElement(skin, genre);
    }

    public void SelectElement(LiveOpsTrackSkinTemplate skin, SongGenreTemplate? genre)
    {
        genreTemplate = genre;
        selectedSkin = skin;
        bubbleTexts.LastViewedTrackSkinGenre = genre;
        skinNameLabel.SetLoc(skin.name);
        skinGenreLabel.Object.Active = genre != null;
        if (genre != null)
            skinGenreLabel.SetLoc(GetGenreText(genreLabelLoc, genre));
        if (trackSkinGenreElement)
        {
            trackSkinGenreElement.Object.Active = genre != null;
            if (genre != null) trackSkinGenreElement.Setup(genre);
        }
        previewUI.Setup(skin);
        UpdateState();
    }

    public static TamberLangTranslator GetGenreText(string textId, SongGenreTemplate genre) =>
        TamberLang.GetTranslator(textId).Bind("colour", genre.colour).Bind("genre", genre.displayStringLoc);

    /// <param name="genre">Null for all songs.</param>
    public static MorvicCmdAudit CreateEquip(LiveOpsTrackSkinTemplate skin, SongGenreTemplate? genre) => genre == null
        ? new SetGlobalTrackSkin_MorvicAudit(skin.Root) { trackSkin = skin }
        : new LiveOpsTotaliserEvent_SetTrackSkinForGenre_MorvicAudit(skin.Root) { genre = genre, trackSkin = skin };

    void UpdateState()
    {
        if (!state) return;
        var isOwned = userTrackSkins.IsTrackSkinUnlocked(selectedSkin);
        var isWorn = userTrackSkins.GetSelectedTrackSkinForGenre(genreTemplate) == selectedSkin;
        state["equipped"] = isWorn;
        state["owned"] = isOwned;
        state["ownedNotEquipped"] = isOwned && !isWorn;
        state["notOwned"] = !isOwned;
    }

    IEnumerator Equip()
    {
        using (eventBus.LockInteraction("EquippingTrackSkin"))
        {
            morvicClient.Execute(CreateEquip(selectedSkin, genreTemplate));
            initialSkin = selectedSkin;
            UpdateState();
            if (equipFeedbackMotion) equipFeedbackMotion.PlayFromStart();
            if (equipFeedbackMotion && previewSource == PreviewSource.rewardFlow)
                while (equipFeedbackMotion.IsPlaying) yield return null;
            else yield return new WaitSeconds(TimeToSeeItWorn);
        }
        TryClose();
    }

    protected override IEnumerator TransitionOut()
    {
        if (selectedSkin != initialSkin) selectedCallback?.Invoke();
        previewUI.HideImage3DRender();
        onClosedCallback?.Invoke();
        return base.TransitionOut();
    }
}
