using System.Collections;

namespace Kestrine.Game.Developer;

/// <summary>Cheats with which testers skip parts of the game, or get what they need for a test.</summary>
public interface ICheatUtils
{
    /// <param name="targetStars">Stars to reach if songs are unlocked. 0 or negative for the default, 500.</param>
    /// <param name="minSongs">Number of songs to own if songs are unlocked. 0 or negative for the default, 16.</param>
    IEnumerator SkipTutorialCoroutine(bool unlockSongs, int targetStars, int minSongs);
    IEnumerator SkipTutorialThenMainMenuCoroutine(bool unlockSongs, int targetStars, int minSongs);
    IEnumerator NearEndOfCampaignCoroutine(int songsLeftFromEnd);
    /// <summary>Waits until all changes are saved, and have reached the server.</summary>
    IEnumerator FlushAuditsAndRpcs();
    void GiveCurrencyForCampaignBox(int amount);
    /// <param name="exclusions">Number of songs that stay locked.</param>
    void UnlockAllSongs(int exclusions);
    void UnlockAllSongsOfGenre(uint songGenreTemplateId, bool availableOnly);
    void UnlockCampaignSet(int amount);
    void SkipTime(float minutes);
    void CollectJourneyRewards();
    void CompleteTransactionAndMarkAsSeen(Transaction transaction);
    void SetCardCaseForceAmount(int amountOfCards);
    void ForceGachaBoxes(string gachaBoxId, int amount);
    void DeluxeUnlockFeature();
    void DeluxeGetGradesForSongs(int numSongsForDeluxeBox);
    void DeluxeGetNormalVersionsOfDeluxeSongs(int numNormalSongs);
    void SetNextSpinAsGrandPrize();
}
