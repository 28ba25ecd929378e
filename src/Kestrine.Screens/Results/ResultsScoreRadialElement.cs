using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Vantor.Animation;
using GradeAchievedType = Kestrine.Screens.Results.ResultsScoreRadialGradeElement.GradeAchievedType;

namespace Kestrine.Screens.Results;

/// <summary>
/// A ring that fills up to the play's score. It is surrounded by the grades, which light up and give their stars when the fill passes them.
/// A mark shows the player's previous best score.
/// </summary>
public sealed class ResultsScoreRadialElement : UIElement
{
    const float StarFlight = 0.42f;

    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject(Optional = true)] readonly DeluxeBeatmaps? deluxeBeatmaps = null;
    [Inject(Optional = true)] readonly UserLiveOpsEvents? userLiveOpsEvents = null;

    // In degrees from the top, counterclockwise. The ring is open at the bottom.
    [Authored] float checkpointRotationStart = 143, checkpointRotationEnd = -143;
    /// <summary>For this score, the animation that fills the ring has its normal duration. It takes longer for higher scores.</summary>
    [Authored] float scoreToDurationFactor = 10_000;
    /// <summary>The shortest and the longest duration of the animation that fills the ring, as a multiple of its normal duration.</summary>
    [Authored] float scoreDurationMinTime = 0.5f, scoreDurationMaxTime = 3;
    /// <summary>
    /// All distances from the ring's centre are for a ring of this diameter. They are scaled if the ring has another size.
    /// </summary>
    [Authored] float distanceFromCenterRefrenceSize = 250;
    [Authored] float gradeCheckpointDistanceFromCenter = 280, currencyCheckpointDistanceFromCenter = 320;
    [Authored] float notchCheckpointDistanceFromCenter = 240, bestScoreMarkerDistanceFromCenter = 240;
    /// <summary>The distance from the notches to the inner edge of the ring's light, including a margin.</summary>
    [Authored] float ringWidthInside = 0;
    [Authored] UIRect? distanceFromCenterRefrenceRect = null;

    [Authored] ImageFillCustomAction? scoreFillAction = null;
    [Authored] MotionChainStep? scoreFillStep = null;
    [Authored] Image? scoreFill = null;
    /// <summary>An element at the end of the ring's fill. It moves as the fill grows.</summary>
    [Authored] UIRect? tip = null;
    [Authored] ResultsScoreRadialGradeElement? gradeCheckpointPrefab = null;
    /// <summary>The template for medals. If null, medals use the same template as stars.</summary>
    [Authored] ResultsScoreRadialGradeElement? medalCheckpointPrefab = null;
    [Authored] ResultsScoreRadialCurrencyGroupElement? currencyCheckpointPrefab = null;
    [Authored] ResultsScoreRadialNotchElement? checkpointTemplate = null;
    /// <summary>A hidden template. Other elements copy it to show opponents on the ring.</summary>
    [Authored] ResultsScoreRadialOpponentElement? opponentCheckpoint = null;
    [Authored] ResultsBestScoreMarkerElement? bestScoreMarkerElement = null;
    [Authored] ResultsNextScoreRequiredElement? toNextGradeDisplay = null;
    [Authored] UIRect? flyingStar = null;
    [Authored] StarElements? stars = null;
    /// <summary>Says that the player's stars come from an earlier, better play of the song.</summary>
    [Authored] SceneObject? starsFromBefore = null;
    /// <summary>Visible only if the song can be played again at once.</summary>
    [Authored] SceneObject? canRetryGameObject = null;
    // Steps of the screen's animation that are played only if there is something to show.
    [Authored] ProxyChainStep? showBestScoreMarkerProxyStep = null, toNextGradeProxyStep = null, hideDeluxeMedalAnimationProxy = null;
    [Authored] BaseChainStep? showBestScoreMarkerStep = null, toNextGradeStep = null;

    readonly List<(float FillAmount, iResultsScoreRadialProgressElement Element)> radialDisplayElements = new(16);
    IReadOnlyList<Grade> grades = [];
    GameResultPlayerData result = null!;
    SongDifficulty? difficulty;
    Routine? gradeSetup;
    float positionMultiplier = 1, lastRadialProgress = -1;
    int starsGiven, starsLanded;

    protected override void OnCreated()
    {
        GameObjectUtils.SetAllActive(false, gradeCheckpointPrefab, medalCheckpointPrefab, currencyCheckpointPrefab, checkpointTemplate,
            opponentCheckpoint, flyingStar);
        if (scoreFillAction) scoreFillAction.OnFractionChanged += OnScoreFillValueChanged;
    }

    protected override void OnDestroyed() => gradeSetup?.Stop();

    public void Setup(GameResultPlayerData result)
    {
        Clear();
        this.result = result;
        GameObjectUtils.SetActiveIfExists(canRetryGameObject, result.Setup.CanRetry);
        var beatmap = result.GameResult.Beatmap;
        difficulty = beatmap.GetDifficulty();
        grades = gradingSystem.GetSortedGradesAscending(beatmap.GetBeatmapType());
        var highestGrade = gradingSystem.GetGradeData(result.Score, beatmap).CurrentGrade;

        // Medals are shown only to players who have all stars. For everybody else, the ring is stretched, so that the last star is at its
        // end.
        var lastStar = gradingSystem.FindHighestStarGrade(beatmap.GetBeatmapType());
        var canShowMedals = lastStar == null || result.PreviousGrade?.rank >= lastStar.rank || highestGrade?.rank >= lastStar.rank;
        positionMultiplier = canShowMedals ? 1 : 1 / lastStar!.radialScoreDisplayFraction;

        starsLanded = result.PreviousGrade?.starsForAchievingGrade ?? 0;
        starsGiven = starsLanded;
        if (stars) stars.Setup(starsGiven);
        GameObjectUtils.SetActiveIfExists(starsFromBefore, starsGiven > (highestGrade?.starsForAchievingGrade ?? 0));
        SetupFill(result.Score, positionMultiplier);
        // In a tutorial, no grades are shown, since the player doesn't have to reach any yet.
        if (beatmap.IsTutorial())
        {
            GameObjectUtils.SetAllActive(false, bestScoreMarkerElement, toNextGradeDisplay);
            return;
        }
        gradeSetup = coroutineRunner.StartCoroutine(SetupGradeCheckpointAnimations(canShowMedals, highestGrade));
    }

    void Clear()
    {
        gradeSetup?.Stop();
        foreach (var (_, element) in radialDisplayElements) element.Destroy();
        radialDisplayElements.Clear();
        lastRadialProgress = -1;
        foreach (var proxy in (ProxyChainStep?[])[showBestScoreMarkerProxyStep, toNextGradeProxyStep, hideDeluxeMedalAnimationProxy])
            if (proxy) proxy.ProxyStep = null;
    }

    /// <summary>
    /// Fills the ring up to the given score instead of the play's own. Only a perfect score fills it completely, even if no medals are
    /// shown.
    /// </summary>
    public void SetupShowdownRadialFill(BeatmapScore score) => SetupFill(score, 1);

    void SetupFill(BeatmapScore score, float stretch)
    {
        var fill = Math.Min(1, stretch * ConvertNormalisedScoreToRadialFraction((float)score.normalizedScore));
        if (scoreFillAction)
        {
            scoreFillAction.From = 0;
            scoreFillAction.To = fill;
        }
        if (scoreFillStep)
            scoreFillStep.SetPlaybackSpeed(
                1 / Math.Clamp(score.absoluteScore / scoreToDurationFactor, scoreDurationMinTime, scoreDurationMaxTime));
        ShowFill(0);
    }

    /// <summary>Places the grades on the ring, one per frame.</summary>
    IEnumerator SetupGradeCheckpointAnimations(bool canShowMedals, Grade? highestGrade)
    {
        foreach (var grade in grades)
        {
            var isMedal = gradingSystem.IsMedalGrade(grade);
            var isNew = IsNew(grade, highestGrade);
            if (isMedal && !canShowMedals) continue;
            if (isNew) AddNotch(grade);

            var prefab = isMedal && medalCheckpointPrefab ? medalCheckpointPrefab : gradeCheckpointPrefab;
            if (!prefab) continue;
            var element = Copy(prefab);
            var isDeluxe = result.DeluxeSongNowAvailableInGachaBox && grade == deluxeBeatmaps?.GradeToAddSongToBox;
            element.Setup(result.GameResult.Beatmap, isNew ? GradeAchievedType.New : GradeAchievedType.PreviouslyAchieved, grade,
                difficulty, isPerfectScore: result.Score.normalizedScore >= 1 && grade == highestGrade, GiveStars, isDeluxe);
            if (isDeluxe && hideDeluxeMedalAnimationProxy) hideDeluxeMedalAnimationProxy.ProxyStep = element.HideDeluxeMedalAnimation;
            AddToRadialDisplays(element, grade.radialScoreDisplayFraction, gradeCheckpointDistanceFromCenter);
            yield return null;
        }

        SetupSeasonPoints(highestGrade);
        SetupBestScoreMarker();
        SetupNextGradeDisplay(highestGrade);
    }

    /// <summary>
    /// Whether the player has reached a grade for the first time. The first perfect score counts as new, even if the player already had its
    /// grade.
    /// </summary>
    bool IsNew(Grade grade, Grade? highestGrade) => (result.PreviousGrade?.rank ?? 0) < grade.rank
        || grade == highestGrade && result is { Score.normalizedScore: >= 1, PreviousScore.normalizedScore: < 1 };

    void AddNotch(Grade grade)
    {
        if (checkpointTemplate)
            AddToRadialDisplays(Copy(checkpointTemplate), grade.radialScoreDisplayFraction, notchCheckpointDistanceFromCenter);
    }

    /// <summary>
    /// Places the season points on the ring. A play earns only the points for its best grade, so each grade shows how many points it adds
    /// to the grade before.
    /// </summary>
    void SetupSeasonPoints(Grade? highestGrade)
    {
        var earned = result.GetAmountGained(userSeasons.SeasonPointsCurrency?.id ?? 0);
        if (earned <= 0 || highestGrade == null || !currencyCheckpointPrefab) return;

        var multiplier = userLiveOpsEvents?.ActiveEvents.OfType<LiveOpsSongShuffleEvent>()
            .FirstOrDefault(shuffle => shuffle.Template == result.Setup.AssociatedLiveOpsEvent)
            ?.GetPointsMultiplierForSong(result.GameResult.Beatmap) ?? 1;

        var before = 0;
        foreach (var grade in grades.TakeWhile(grade => grade.rank <= highestGrade.rank))
        {
            var payout = (int)(multiplier * userSeasons.GetPointsPayoutForSongDifficultyAndGrade(difficulty, grade));
            // The last grade gets the remaining points, so that the sum is right despite rounding.
            var upToHere = grade == highestGrade ? earned : Math.Clamp(payout, before, earned);
            if (upToHere > before)
            {
                var isNew = IsNew(grade, highestGrade);
                // New grades already have a notch.
                if (!isNew) AddNotch(grade);
                var group = Copy(currencyCheckpointPrefab);
                group.Setup(userSeasons.SeasonPointsCurrency, upToHere - before, hideUntilCollected: isNew);
                AddToRadialDisplays(group, grade.radialScoreDisplayFraction, currencyCheckpointDistanceFromCenter);
            }
            before = upToHere;
        }
    }

    T Copy<T>(T template) where T : Component
    {
        var copy = vantorFactory.InstantiateFromPrefab(template, template.Object.Parent)!;
        copy.Object.Active = true;
        return copy;
    }

    void SetupBestScoreMarker()
    {
        if (!bestScoreMarkerElement) return;
        bestScoreMarkerElement.Object.Active = result.PreviousScore is { absoluteScore: > 0 };
        if (result.PreviousScore is not { absoluteScore: > 0 } best) return;
        bestScoreMarkerElement.Setup(left: best.normalizedScore < 0.5, best.absoluteScore);
        AddToRadialDisplays(
            bestScoreMarkerElement, ConvertNormalisedScoreToRadialFraction((float)best.normalizedScore), bestScoreMarkerDistanceFromCenter);
        bestScoreMarkerElement.KeepClearOf(this);
        if (showBestScoreMarkerProxyStep) showBestScoreMarkerProxyStep.ProxyStep = showBestScoreMarkerStep;
    }

    void SetupNextGradeDisplay(Grade? highestGrade)
    {
        if (!toNextGradeDisplay) return;
        var bestRank = Math.Max(result.PreviousGrade?.rank ?? 0, highestGrade?.rank ?? 0);
        var next = grades.FirstOrDefault(grade => grade.rank > bestRank);
        toNextGradeDisplay.Object.Active = next != null;
        if (next == null) return;
        toNextGradeDisplay.SetupForGrade(next, difficulty);
        PositionAroundRadial(
            toNextGradeDisplay.Rect, next.radialScoreDisplayFraction, distanceFromCenterRefrenceSize, gradeCheckpointDistanceFromCenter);
        toNextGradeDisplay.KeepClearOfRing();
        if (toNextGradeProxyStep) toNextGradeProxyStep.ProxyStep = toNextGradeStep;
    }

    /// <summary>Returns the position of a grade on the ring. Null if this play wasn't the first to reach that grade.</summary>
    public UIRect? FindNewGrade(Grade grade)
    {
        foreach (var (_, element) in radialDisplayElements)
            if (element is ResultsScoreRadialGradeElement { IsNew: true } found && found.Grade == grade) return found.Rect;
        return null;
    }

    /// <summary>Waits until all grades, points and marks have been placed on the ring.</summary>
    public IEnumerator WaitForGradesCoroutine()
    {
        while (gradeSetup is { IsDone: false }) yield return null;
    }

    public IEnumerator WaitForStarsCoroutine()
    {
        while (starsLanded < starsGiven) yield return null;
    }

    // The ring

    /// <summary>Places an element, such as another player's mark, at the position of a score on the ring.</summary>
    public void PlaceElementOnRadial(iResultsScoreRadialProgressElement element, int absoluteScore, float distanceFromCenter)
    {
        if (element is not Component || difficulty == null) return;
        var score = gradingSystem.CalculateGradeFromDifficultyScore(absoluteScore, difficulty).normalizedScore;
        AddToRadialDisplays(element, ConvertNormalisedScoreToRadialFraction((float)score), distanceFromCenter);
    }

    void AddToRadialDisplays(iResultsScoreRadialProgressElement element, float fraction, float distanceFromCenter)
    {
        PositionAroundRadial(((Component)element).Rect, fraction, distanceFromCenterRefrenceSize, distanceFromCenter);
        radialDisplayElements.Add((GetScoreFillFromFraction(fraction), element));
        // The ring's fill may already have passed this position.
        if (lastRadialProgress >= GetScoreFillFromFraction(fraction)) element.ProgressHit();
    }

    public void OnScoreFillValueChanged(float fillAmount)
    {
        var before = lastRadialProgress;
        lastRadialProgress = fillAmount;
        ShowFill(fillAmount);
        for (var i = 0; i < radialDisplayElements.Count; i++)
        {
            var (at, element) = radialDisplayElements[i];
            if (at <= fillAmount && at > before) element.ProgressHit();
        }
    }

    void ShowFill(float fillAmount)
    {
        // The fill amount of an image refers to a full circle, but the ring is only a part of one.
        if (scoreFill)
            scoreFill.FillAmount = (180 - checkpointRotationStart + fillAmount * (checkpointRotationStart - checkpointRotationEnd)) / 360;
        if (tip) Place(tip, fillAmount, distanceFromCenterRefrenceSize, notchCheckpointDistanceFromCenter);
    }

    /// <summary>
    /// Returns the position of a score on the ring, from 0 to 1. Scores between two grades are placed between these in proportion.
    /// </summary>
    public float ConvertNormalisedScoreToRadialFraction(float normalizedScore)
    {
        float scoreBefore = 0, radialBefore = 0;
        foreach (var grade in grades)
        {
            var required = difficulty == null ? 0 : gradingSystem.RequiredScoreFraction(grade, difficulty) ?? 0;
            if (normalizedScore < required) return Between(scoreBefore, required, radialBefore, grade.radialScoreDisplayFraction);
            scoreBefore = required;
            radialBefore = grade.radialScoreDisplayFraction;
        }
        return Between(scoreBefore, 1, radialBefore, 1);

        float Between(float from, float to, float radialFrom, float radialTo) =>
            to <= from ? radialTo : float.Lerp(radialFrom, radialTo, Math.Clamp((normalizedScore - from) / (to - from), 0, 1));
    }

    /// <summary>Returns the rotation for an object at a position on the ring, so that its right side points outwards.</summary>
    public Quaternion GetQuaternionFromRadialFraction(float displayFraction) =>
        Angles.ToRotation(new(0, 0, GetAngle(displayFraction) + 90));

    /// <summary>Returns the rotation for an object at a position on the ring, so that its upper side points outwards.</summary>
    public Quaternion GetQuaternionFromRadialFractionForPointTop(float displayFraction) =>
        Angles.ToRotation(new(0, 0, GetAngle(displayFraction)));

    float GetAngle(float displayFraction) =>
        float.Lerp(checkpointRotationStart, checkpointRotationEnd, Math.Clamp(GetScoreFillFromFraction(displayFraction), 0, 1));

    public float GetScoreFillFromFraction(float radialFraction) => positionMultiplier * radialFraction;

    public void PositionAroundRadial(UIRect rect, float displayFraction, float distanceRefrenceSize, float distanceFromCenter) =>
        Place(rect, GetScoreFillFromFraction(displayFraction), distanceRefrenceSize, distanceFromCenter);

    /// <summary>Moves a marker's label sideways until it no longer overlaps the ring's light, where it would be unreadable.</summary>
    public void KeepInside(UIRect marker, UIRect label)
    {
        var radius = notchCheckpointDistanceFromCenter - ringWidthInside;
        var middle = marker.AnchoredPosition;
        var place = label.AnchoredPosition;
        var height = Math.Min(MathF.Abs(middle.Y + place.Y), radius);
        var room = Math.Max(0, MathF.Sqrt(radius * radius - height * height) - label.Width / 2);
        label.AnchoredPosition = place with { X = Math.Clamp(middle.X, -room, room) - middle.X };
    }

    /// <summary>
    /// Whether the ring is wide enough for a label at this height. Near the top and the bottom, the space is needed for names and the
    /// medal.
    /// </summary>
    public bool IsWideAt(float height) => MathF.Abs(height) < 0.7f * (notchCheckpointDistanceFromCenter - ringWidthInside);

    public bool HasNobodyAt(Vector2 middle, Vector2 size) =>
        !radialDisplayElements.Any(mark => mark.Element is ResultsPlayerMarkerElement player && player.Covers(middle, size));

    void Place(UIRect rect, float fillAmount, float distanceRefrenceSize, float distanceFromCenter)
    {
        if (!distanceFromCenterRefrenceRect) return;
        var radius = distanceFromCenter / distanceRefrenceSize * Math.Min(
            distanceFromCenterRefrenceRect.Width, distanceFromCenterRefrenceRect.Height);
        var angle = float.Lerp(checkpointRotationStart, checkpointRotationEnd, Math.Clamp(fillAmount, 0, 1));
        rect.AnchoredPosition = new Vector2(0, radius).Rotate(float.DegreesToRadians(angle));
    }

    // Stars

    void GiveStars(ResultsScoreRadialGradeElement from)
    {
        while (starsGiven < from.Grade.starsForAchievingGrade) SendStar(from, starsGiven++);
    }

    void SendStar(ResultsScoreRadialGradeElement from, int index)
    {
        if (!flyingStar || !stars || stars.GetStar(index) is not { } place)
        {
            Land(index);
            return;
        }
        var star = vantorFactory.InstantiateFromPrefab(flyingStar, flyingStar.Object.Parent)!.Object;
        star.Active = true;
        Vector3 start = from.Object.Position, end = place.Object.Position;
        // The star first flies out to the side, so that it arrives from above.
        Vector3 bend = new((start.X - end.X) * 0.6f, MathF.Abs(start.Y - end.Y) * 0.25f, 0);
        float progress = 0;
        // The tween starts in the next frame, so the star is moved to its first position now.
        Fly(0);
        Tweens.To(() => progress, Fly, 1, StarFlight).SetEase(Ease.InQuad).SetOwner(this).OnComplete(() =>
        {
            star.Destroy();
            Land(index);
        });

        void Fly(float value)
        {
            progress = value;
            star.Position = Vector3.Lerp(start, end, value) + bend * (4 * value * (1 - value));
            star.LocalScale = new(1 + 0.5f * MathF.Sin(value * MathF.PI));
            star.LocalRotation = Angles.ToRotation(new(0, 0, -360 * value));
        }
    }

    void Land(int index)
    {
        if (stars && stars.GetStar(index) is { } star) star.Setup(true);
        starsLanded++;
        eventBus.Fire(new PostAudioTrigger(StarSound(index)));
    }

    AudioTrigger? StarSound(int index)
    {
        var audio = gameConfig.Audio;
        return index switch
        {
            0 => audio.NewStars1, 1 => audio.NewStars2, 2 => audio.NewStars3, 3 => audio.NewStars4, _ => audio.NewStars5,
        };
    }
}
