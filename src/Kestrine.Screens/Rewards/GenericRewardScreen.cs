using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Music;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Home;
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// Shows a single reward. If it came in a box, the player first sees the box open. The player can equip cosmetics here. For a song, its
/// music is played.
/// </summary>
public sealed class GenericRewardScreen : UIDialog
{
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewardsSystem = null!;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;
    [Inject(Optional = true)] readonly PlaySongScreenController? playSongScreenController = null;

    [Authored] RewardElement? rewardElement = null;
    /// <summary>Elements with more details about a song, in templates that have room for them.</summary>
    [Authored] SongInfoElement[] songInfoElements = [];
    [Authored] FlowMotion? songReveal = null;
    [Authored] UIButton? continueButton = null, equipButton = null;
    /// <summary>Labels for the buttons, if the buttons don't have their own.</summary>
    [Authored] TamberText? continueButtonTxt = null, equipText = null;
    /// <summary>Buttons that close the dialog like <see cref="continueButton"/>, but keep their own text.</summary>
    [Authored] UIButton[] closeButtons = [];
    /// <summary>Opens the preview of a track skin. If null, <see cref="equipButton"/> opens the preview first.</summary>
    [Authored] UIButton? viewSkinButton = null;
    /// <summary>Played when the player equips the reward.</summary>
    [Authored] FlowMotion? equipMotion = null;
    [Authored] TamberText? trackSkinName = null, trackSkinGenre = null;
    [Authored] string genreLabelLoc = "trackskin-preview-genre";
    /// <summary>The texts of <see cref="equipButton"/> after the reward was equipped.</summary>
    [Authored] string callingCardEquipped = "reward-equipped", trackSkinEquipped = "reward-equipped",
        profileIconEquipped = "reward-equipped";
    /// <summary>The heading above a currency or a cosmetic, which says what kind of thing it is.</summary>
    [Authored] TamberText? headerText = null;
    /// <summary>Explains in words what the player got, in templates that have this label.</summary>
    [Authored] TamberText? rewardText = null;
    [Authored] string callingCardHeader = "new-banner", trackSkinHeader = "new-skin", profileIconHeader = "new-profile-icon",
        emoteHeader = "new-emote";
    [Authored] SongBackgroundElement? light = null;
    [Authored] AudioEqualizerElement? audioEqualizerElement = null;
    [Authored] FlowMotion? appear = null;
    /// <summary>The reward with its texts and buttons. Hidden while a box opens on the stage.</summary>
    [Authored] SceneObject? content = null;
    [Authored] PrizeShowControls? pace = null;
    /// <summary>If null, rewards are shown without their boxes.</summary>
    [Authored] BoxStage? stage = null;
    /// <summary>Ids of the looks of boxes: one for each kind of cosmetic, and one for all other rewards.</summary>
    [Authored] uint trackSkinBox = 0, callingCardBox = 0, profileIconBox = 0, emoteBox = 0, genericBox = 0;

    BaseRewardTemplate? reward;
    GachaBoxVisual? box;
    /// <summary>Whether the reward came in a box, even if the template can't show the box.</summary>
    bool wasDrawn;
    MorvicCmdAudit? equip;
    CurrencyTransactionStep? gain;
    LiveOpsTrackSkinTemplate? trackSkin;

    BeatmapTemplate? Beatmap => (reward as BeatmapRewardTemplate)?.Beatmap;
    bool IsSeenFirst => trackSkin != null && !viewSkinButton;

    [Inject]
    void Listen()
    {
        AddExits(continueButton);
        AddExits(closeButtons);
        equipButton.TryAddListener(() =>
        {
            if (IsSeenFirst) ViewSkin();
            else Equip();
        });
        viewSkinButton.TryAddListener(ViewSkin);
    }

    /// <param name="cameIn">The box in which the reward came. Null if it came without a box.</param>
    /// <param name="continueLoc">The id of the button's text. If null, the button says "Continue".</param>
    /// <param name="gain">A currency that isn't included in the currency bar yet. It flies to the bar when this dialog closes.</param>
    public void Setup(
        BaseRewardTemplate reward, CosmeticGachaBoxRewardTemplate? cameIn = null, string? continueLoc = null,
        CurrencyTransactionStep? gain = null, string text = "")
    {
        if (rewardText) rewardText.SetLocalisedText(text);
        this.gain = gain;
        Label(continueButton, continueButtonTxt, continueLoc ?? "button-continue");
        this.reward = reward;
        wasDrawn = cameIn != null;
        box = cameIn == null || !stage ? null : FindBox(GetBox(cameIn)) ?? FindBox(genericBox);
        if (rewardElement) rewardElement.Setup(reward);

        foreach (var element in songInfoElements)
        {
            element.Object.Active = Beatmap != null;
            if (Beatmap is { } beatmap) element.Setup(beatmap);
        }
        if (light) light.ResetState();
        GameObjectUtils.SetActiveIfExists(audioEqualizerElement, Beatmap != null);
        if (audioEqualizerElement) audioEqualizerElement.Setup(Beatmap?.Song);
        if (headerText) headerText.SetLoc(GetHeader(reward));

        equip = reward switch
        {
            CallingCardRewardTemplate card => new SetCallingCard_MorvicAudit(reward.Root) { callingCard = card.callingCard },
            ProfileIconRewardTemplate icon => new SetProfileIcon_MorvicAudit(reward.Root) { profileIcon = icon.profileIcon },
            TrackSkinRewardTemplate { trackSkin: { } skin } => TrackSkinPreviewDialog.CreateEquip(skin, skin.genreLimits.FirstOrDefault()),
            _ => null,
        };

        trackSkin = (reward as TrackSkinRewardTemplate)?.trackSkin;
        DescribeTrackSkin();
        GameObjectUtils.SetActiveIfExists(viewSkinButton, trackSkin != null);

        if (!equipButton) return;
        equipButton.Object.Active = equip != null;
        equipButton.Interactable = true;
        Label(equipButton, equipText, IsSeenFirst ? "reward-preview" : "reward-equip");
    }

    static void Label(UIButton? button, TamberText? label, string textId)
    {
        if (label) label.SetLoc(textId);
        else if (button is UIButtonText labelled) labelled.SetLoc(textId);
    }

    void DescribeTrackSkin()
    {
        if (trackSkinName) trackSkinName.Object.Active = trackSkin != null;
        if (trackSkinName && trackSkin != null) trackSkinName.SetLoc(trackSkin.name);
        if (!trackSkinGenre) return;
        var genre = trackSkin?.genreLimits.FirstOrDefault();
        trackSkinGenre.Object.Active = genre != null;
        if (genre != null) trackSkinGenre.SetLoc(TrackSkinPreviewDialog.GetGenreText(genreLabelLoc, genre));
    }

    TamberLangTranslator? GetHeader(BaseRewardTemplate reward) => reward switch
    {
        CurrencyRewardTemplate { Currency.NameLoc: { } name } money => TamberLang.GetTranslator("currency-reward-screen-currency-received")
            .Bind("currencyName", Lang.Tran(RewardElementTexts.GetNameId(name, money.Amount))),
        CallingCardRewardTemplate => TamberLang.GetTranslator(callingCardHeader),
        TrackSkinRewardTemplate => TamberLang.GetTranslator(trackSkinHeader),
        ProfileIconRewardTemplate => TamberLang.GetTranslator(profileIconHeader),
        EmojiRewardTemplate => TamberLang.GetTranslator(emoteHeader),
        _ => null,
    };

    /// <summary>Called by an animation, to show the song's arrival on the home screen.</summary>
    public void TriggerPlaySongScreenCollectedAnimation()
    {
        if (Beatmap is { } beatmap) playSongScreenController?.TriggerPlaySongScreenCollectedAnimation(beatmap);
    }

    GachaBoxVisual? FindBox(uint id) => Array.Find(gameConfig!.GachaBoxVisuals, visual => visual.id == id);

    uint GetBox(CosmeticGachaBoxRewardTemplate boxReward) => cosmeticRewardsSystem.GetCosmeticBoxType(boxReward) switch
    {
        CosmeticBoxType.TrackSkin => trackSkinBox,
        CosmeticBoxType.Banner => callingCardBox,
        CosmeticBoxType.Avatar => profileIconBox,
        CosmeticBoxType.Emote => emoteBox,
        _ => genericBox,
    };

    protected override IEnumerator TransitionIn()
    {
        SetFlag(true);
        GameObjectUtils.SetActiveIfExists(content, box == null);
        if (appear) appear.PlayFromStart();

        if (box != null && stage)
        {
            if (pace) pace.Begin();
            yield return stage.SetupBoxVisuals(box.OpeningVisual, cardSelection: null);
            yield return stage.DropIn();
            stage.Leave();
            GameObjectUtils.SetActiveIfExists(content, true);
        }

        if (Beatmap?.Song is { } song)
        {
            appMusicSelector?.SelectMusic(song);
            if (light) light.Setup(song, animate: true);
            if (songReveal) songReveal.PlayFromStart();
        }

        yield return base.TransitionIn();
    }

    protected override IEnumerator TransitionOut()
    {
        SetFlag(false);
        var isFlying = false;
        if (gain != null)
        {
            CurrencyHUD? bar = null;
            yield return screenManager!.GetScreen<CurrencyHUD>(screen => bar = screen);
            isFlying = bar && bar.IsVisible;
            if (isFlying) bar!.UpdateCurrency(gain, rewardElement ? rewardElement.Rect : Object.Rect, onComplete: () => isFlying = false);
            else if (bar) bar.UpdateCurrencyToLastSeenValue(gain.Currency);
        }
        yield return base.TransitionOut();
        while (isFlying) yield return null;
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        if (equipMotion) equipMotion.RestoreToOriginalState();
        if (stage)
        {
            stage.ClearGachaBoxVisuals();
            stage.Close();
        }
        if (Beatmap is { } beatmap) eventBus.Fire(new BeatmapPurchasedSequenceEnded(beatmap));
    }

    /// <summary>
    /// Sets or clears the flag for tutorials that wait until this dialog has closed. There are no such tutorials for rewards from boxes, so
    /// these don't change the flag.
    /// </summary>
    void SetFlag(bool isShowing)
    {
        if (gameConfig!.FtueConfig.trackSkinRewardDialogActiveFlag is { } flag && !wasDrawn
            && reward is TrackSkinRewardTemplate or CallingCardRewardTemplate or EmojiRewardTemplate)
            morvicClient.Execute(new SetFtueFlag_MorvicAudit(gameConfig.Root) { Flag = flag, Value = isShowing });
    }

    /// <summary>Equips the reward, and closes the dialog.</summary>
    public void Equip()
    {
        if (equip != null && CanClose()) StartRoutine(PutOn(equip));
    }

    IEnumerator PutOn(MorvicCmdAudit command)
    {
        var isPictureAlone = !wasDrawn && reward is ProfileIconRewardTemplate;
        using (eventBus.LockInteraction(isPictureAlone ? "ProfileIconRewardDialogEquipAnimation" : "EquippingCosmeticRewardAnimation"))
        {
            morvicClient.Execute(command);
            if (equipButton) equipButton.Interactable = false;
            Label(equipButton, equipText, reward switch
            {
                CallingCardRewardTemplate => callingCardEquipped,
                TrackSkinRewardTemplate => trackSkinEquipped,
                _ => profileIconEquipped,
            });
            if (equipMotion) yield return equipMotion.PlayCoroutine(SequenceEventActions.PlayFromStart);
        }
        TryClose();
    }

    /// <summary>
    /// Opens the preview of a track skin, where the player can equip it. When the preview closes, this dialog closes, too.
    /// </summary>
    public void ViewSkin()
    {
        if (trackSkin is { } skin && CanClose())
            screenManager!.RequestDialog<TrackSkinPreviewDialog>(dialog => dialog.Setup(
                TrackSkinPreviewDialog.PreviewSource.rewardFlow, skin.genreLimits.FirstOrDefault(), skin, () => TryClose()));
    }
}
