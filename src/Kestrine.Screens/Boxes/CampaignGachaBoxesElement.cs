using System.Collections;

namespace Kestrine.Screens.Boxes;

/// <summary>The row of slots under the song. Playing fills them; each full one holds a box.</summary>
public sealed class CampaignGachaBoxesElement : UIElement
{
    /// <summary>Lets what the last play earned fly into the slots.</summary>
    public IEnumerator ShowCampaignBoxSlotRewards(UIRect? currencyRewardSourceRect)
    {
        // empty yet
        yield break;
    }

    public void Refresh() { } // empty yet
}
