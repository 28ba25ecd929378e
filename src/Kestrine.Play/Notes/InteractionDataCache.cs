using Vantor.Animation;

namespace Kestrine.Play.Notes;

/// <summary>Determines how a note fades after it was hit.</summary>
public readonly record struct TapFeedbackData(Ease FadeOutEase, float FadeOutTime)
{
    public static TapFeedbackData Create(InteractionFeedbackTemplate? template) => template == null
        ? new(Ease.InQuad, 0.3f)
        : new(
            template.fadeOutEase switch { EaseType.Linear => Ease.Linear, EaseType.QuadOut => Ease.OutQuad, _ => Ease.InQuad },
            template.fadeOutTime);
}

/// <summary>Data that the visuals of all notes in a play share.</summary>
public sealed class InteractionDataCache(GameConfig gameConfig)
{
    readonly TapFeedbackData defaultTapFeedbackData = TapFeedbackData.Create(gameConfig.Gameplay.defaultInteractionFeedback);

    public TapFeedbackData GetTapFeedbackData(GameInteractionType kind) => defaultTapFeedbackData;
}
