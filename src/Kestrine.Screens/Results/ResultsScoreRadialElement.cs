using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Vantor.Animation;

namespace Kestrine.Screens.Results;

/// <summary>
/// A ring that fills with the score. Around it stand the grades, which light up as the fill passes them and give their stars away, and a
/// mark at the player's best score so far.
/// </summary>
public sealed class ResultsScoreRadialElement : UIElement
{
    const float StarFlight = 0.42f;

    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    // Degrees from the top, counterclockwise; the ring is open at the bottom.
    [Authored] float checkpointRotationStart = 143, checkpointRotationEnd = -143;
    [Authored] float gradeCheckpointDistanceFromCenter = 392, markerDistanceFromCenter = 330;
    [Authored] Image scoreFill = null!;
    /// <summary>Rides on the end of the fill.</summary>
    [Authored] UIRect tip = null!;
    [Authored] ResultsScoreRadialGradeElement gradeCheckpoint = null!;
    [Authored] UIRect bestScoreMarker = null!;
    [Authored] TamberText bestScoreLabel = null!;
    [Authored] UIRect flyingStar = null!;
    [Authored] StarElements stars = null!;

    readonly List<ResultsScoreRadialGradeElement> checkpoints = [];
    IReadOnlyList<Grade> grades = [];
    SongDifficulty? difficulty;
    int starsGiven, starsLanded;

    public bool StarsAreFlying => starsLanded < starsGiven;

    protected override void OnCreated()
    {
        gradeCheckpoint.Object.Active = false;
        flyingStar.Object.Active = false;
    }

    public void Setup(GameResultPlayerData result)
    {
        var beatmap = result.GameResult.Beatmap;
        difficulty = beatmap.GetDifficulty();
        grades = gradingSystem.GetSortedGradesAscending(beatmap.GetBeatmapType());
        starsGiven = starsLanded = result.PreviousGrade?.starsForAchievingGrade ?? 0;
        stars.Setup(starsGiven);

        foreach (var old in checkpoints) old.Object.Destroy();
        checkpoints.Clear();
        gradeCheckpoint.Object.Active = true;
        foreach (var grade in grades)
        {
            var checkpoint = vantorFactory.InstantiateFromPrefab(gradeCheckpoint, gradeCheckpoint.Object.Parent)!;
            checkpoint.Setup(grade, isReached: result.PreviousGrade?.rank >= grade.rank);
            Place(checkpoint.Rect, grade.radialScoreDisplayFraction, gradeCheckpointDistanceFromCenter);
            checkpoints.Add(checkpoint);
        }
        gradeCheckpoint.Object.Active = false;

        bestScoreMarker.Object.Active = result.PreviousScore is { absoluteScore: > 0 };
        if (result.PreviousScore is { absoluteScore: > 0 } best)
        {
            var fraction = ConvertNormalisedScoreToRadialFraction((float)best.normalizedScore);
            Place(bestScoreMarker, fraction, markerDistanceFromCenter);
            bestScoreMarker.Object.LocalRotation = Angles.ToRotation(new(0, 0, AngleOf(fraction)));
            bestScoreLabel.SetLoc(best.absoluteScore);
        }
        Show(0);
    }

    /// <summary>Fills the ring up to a score, which passes whatever lies before it.</summary>
    public void Show(float normalizedScore)
    {
        var fraction = ConvertNormalisedScoreToRadialFraction(normalizedScore);
        scoreFill.FillAmount = (180 - checkpointRotationStart + fraction * (checkpointRotationStart - checkpointRotationEnd)) / 360;
        Place(tip, fraction, markerDistanceFromCenter);
        foreach (var checkpoint in checkpoints)
        {
            if (checkpoint.IsPassed || normalizedScore < RequiredFraction(checkpoint.Grade)) continue;
            checkpoint.Pass();
            while (starsGiven < checkpoint.Grade.starsForAchievingGrade && starsGiven < stars.Count) SendStar(checkpoint, starsGiven++);
        }
    }

    /// <summary>Scores lie between the grades around them, wherever these stand on the ring.</summary>
    public float ConvertNormalisedScoreToRadialFraction(float normalizedScore)
    {
        float scoreBefore = 0, radialBefore = 0;
        foreach (var grade in grades)
        {
            var required = RequiredFraction(grade);
            if (normalizedScore < required) return Between(scoreBefore, required, radialBefore, grade.radialScoreDisplayFraction);
            (scoreBefore, radialBefore) = (required, grade.radialScoreDisplayFraction);
        }
        return Between(scoreBefore, 1, radialBefore, 1);

        float Between(float from, float to, float radialFrom, float radialTo) =>
            to <= from ? radialTo : float.Lerp(radialFrom, radialTo, Math.Clamp((normalizedScore - from) / (to - from), 0, 1));
    }

    float RequiredFraction(Grade grade) => difficulty is null ? 0 : gradingSystem.RequiredScoreFraction(grade, difficulty) ?? 0;

    float AngleOf(float fraction) => float.Lerp(checkpointRotationStart, checkpointRotationEnd, Math.Clamp(fraction, 0, 1));

    void Place(UIRect rect, float fraction, float distance)
    {
        var (sin, cos) = MathF.SinCos(AngleOf(fraction) * MathF.PI / 180);
        rect.AnchoredPosition = new(-sin * distance, cos * distance);
    }

    void SendStar(ResultsScoreRadialGradeElement from, int index)
    {
        var star = vantorFactory.InstantiateFromPrefab(flyingStar, flyingStar.Object.Parent)!.Object;
        star.Active = true;
        Vector3 start = from.Object.Position, end = stars.GetStar(index).Object.Position;
        // Out to the side first, so that it comes down from above.
        var bend = new Vector3((start.X - end.X) * 0.6f, MathF.Abs(start.Y - end.Y) * 0.25f, 0);
        var progress = 0f;
        Tweens.To(() => progress, value =>
        {
            progress = value;
            star.Position = Vector3.Lerp(start, end, value) + bend * (4 * value * (1 - value));
            star.LocalScale = new(1 + 0.5f * MathF.Sin(value * MathF.PI));
            star.LocalRotation = Angles.ToRotation(new(0, 0, -360 * value));
        }, 1, StarFlight).SetEase(Ease.InQuad).SetOwner(this).OnComplete(() =>
        {
            star.Destroy();
            stars.Fill(index);
            starsLanded++;
            Post(index);
        });
    }

    void Post(int index)
    {
        var audio = gameConfig.Audio;
        eventBus.Fire(new PostAudioTrigger(index switch { 0 => audio.NewStars1, 1 => audio.NewStars2, 2 => audio.NewStars3, 3 => audio.NewStars4, _ => audio.NewStars5 }));
    }

    [Inject] readonly EventBus eventBus = null!;
}
