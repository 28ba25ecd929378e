using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.PrizeStage;
using Vantor.Animation;

namespace Kestrine.Screens.Boxes;

/// <summary>Several songs of which the player keeps one. A tap on a song plays it, and a button confirms the choice.</summary>
public sealed class OpenCaseFlowBeatmapOptions : UIElement
{
    const float LeavingTime = 0.25f;

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;

    [Authored] BoxStage stage = null!;
    [Authored] PrizeShowControls pace = null!;
    [Authored] OpenCaseFlowBeatmapOptionElement elementPrefab = null!;
    [Authored] UIButton continueButton = null!;
    [Authored] FlowMotion? showContinue = null;
    /// <summary>The light, in the colours of the picked song. Until a song is picked, the light has the template's colours.</summary>
    [Authored] SongBackgroundElement? light = null;
    [Authored] TamberText? title = null;
    /// <summary>How the covers fly to their places.</summary>
    [Authored] Ease movementEaseType = Ease.OutCubic;
    [Authored] float movementDuration = ThrownPose.FlightTime;
    /// <summary>Played when the player takes a song.</summary>
    [Authored] FlowMotion? chosenOptionCompleteAnim = null;
    /// <summary>Played when the player picks a song.</summary>
    [Authored] uint selectionAudioEvent = 0;
    [Authored] SceneObject[] onWhileSingleOption = [], onWhileMultipleOptions = [];

    readonly List<OpenCaseFlowBeatmapOptionElement> elementsCreated = [];
    BeatmapTemplate? optionSelected;

    /// <summary>The song that the player has taken. Null until then.</summary>
    public BeatmapTemplate? ChosenOption { get; private set; }

    [Inject]
    void Listen() => continueButton.AddListener(() => ChosenOption = optionSelected);

    /// <summary>Lets the covers fly out of the box. Ends when the player has taken a song.</summary>
    public IEnumerator Choose(IReadOnlyList<BeatmapTemplate> options)
    {
        Object.Active = true;
        Setup(options);
        Canvas.ForceUpdate();
        foreach (var element in elementsCreated)
        {
            StartRoutine(stage.InBox.Throw(element.Cover, ThrownPose.Of(element.Cover), movementEaseType, pace, movementDuration));
            element.TriggerShowAnimation();
        }
        while (ChosenOption == null) yield return null;

        foreach (var element in elementsCreated) element.Leave(isChosen: element.Beatmap == ChosenOption);
        if (chosenOptionCompleteAnim) chosenOptionCompleteAnim.PlayFromStart(pace.Speed);
        continueButton.Object.Active = false;

        for (var left = LeavingTime; left > 0; left -= pace.Delta) yield return null;
        while (chosenOptionCompleteAnim && chosenOptionCompleteAnim.IsPlaying || elementsCreated.Exists(static one => one.IsLeaving))
            yield return null;
        Object.Active = false;
    }

    void Setup(IReadOnlyList<BeatmapTemplate> options)
    {
        optionSelected = null;
        ChosenOption = null;
        // The old covers are destroyed immediately, since the new ones take their places in this frame.
        foreach (var element in elementsCreated) element.Object.DestroyNow();
        elementsCreated.Clear();

        elementPrefab.Object.Active = true;
        foreach (var option in options)
        {
            var element = vantorFactory.InstantiateFromPrefab(elementPrefab, elementPrefab.Object.Parent)!;
            element.Setup(option, HandlePicked);
            elementsCreated.Add(element);
        }
        elementPrefab.Object.Active = false;

        continueButton.Object.Active = false;
        if (chosenOptionCompleteAnim) chosenOptionCompleteAnim.RestoreToOriginalState();
        if (light) light.ResetState();

        foreach (var shown in onWhileSingleOption) shown.Active = options.Count == 1;
        foreach (var shown in onWhileMultipleOptions) shown.Active = options.Count != 1;
        UIUtils.TrySetLoc(title, options.Count == 1 ? "free-song-title" : "open-record-box-choose-song");
        if (options.Count == 1) OnOptionChosen(options[0]);
    }

    void HandlePicked(BeatmapTemplate beatmap)
    {
        if (Config.AudioConfig.GetAudioEventById(selectionAudioEvent) is { } sound) eventBus.Fire(new PostAudioEvent(sound));
        OnOptionChosen(beatmap);
    }

    void OnOptionChosen(BeatmapTemplate beatmap)
    {
        optionSelected = beatmap;
        if (!continueButton.Object.Active)
        {
            continueButton.Object.Active = true;
            if (showContinue) showContinue.PlayFromStart();
        }
        foreach (var element in elementsCreated) element.SetPicked(element.Beatmap == beatmap, elementsCreated.Count > 1);
        if (light) light.Setup(beatmap.Song, animate: true);
        if (beatmap.Song is { } song) appMusicSelector?.SelectMusic(song);
    }
}

public sealed class OpenCaseFlowBeatmapOptionElement : UIElement
{
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] UIButton selectButton = null!;
    [Authored] SceneObject cover = null!;
    /// <summary>States: "Picked"; "Passed" while another song is picked; "Gone" after the player has taken another song.</summary>
    [Authored] FlowMultiToggle? states = null;
    /// <summary>Played when the song comes out of the box, when the player takes it, and when they take another one.</summary>
    [Authored] FlowMotion? showAnimation = null, selectedAnimation = null, fadeOutAnimation = null;

    public BeatmapTemplate? Beatmap { get; private set; }
    public SceneObject Cover => cover;
    public bool IsLeaving => selectedAnimation && selectedAnimation.IsPlaying || fadeOutAnimation && fadeOutAnimation.IsPlaying;

    public void Setup(BeatmapTemplate beatmap, Action<BeatmapTemplate> onSelected)
    {
        Beatmap = beatmap;
        songInfoElement.Setup(beatmap);
        selectButton.AddListener(() => onSelected(beatmap));
    }

    public void TriggerShowAnimation()
    {
        if (showAnimation) showAnimation.PlayFromStart();
    }

    /// <summary>Plays the animation for the chosen song, or fades the song out if another one was chosen.</summary>
    public void Leave(bool isChosen)
    {
        selectButton.Interactable = false;
        if (states) states["Gone"] = !isChosen;
        var motion = isChosen ? selectedAnimation : fadeOutAnimation;
        if (motion) motion.PlayFromStart();
    }

    /// <param name="dimOthers">Whether the songs that aren't picked are dimmed.</param>
    public void SetPicked(bool isPicked, bool dimOthers)
    {
        if (!states) return;
        states["Picked"] = isPicked;
        states["Passed"] = !isPicked && dimOthers;
    }
}
