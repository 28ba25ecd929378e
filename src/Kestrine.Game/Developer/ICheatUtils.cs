using System.Collections;

namespace Kestrine.Game.Developer;

/// <summary>Short cuts through the game that take more than one command, or none.</summary>
public interface ICheatUtils
{
    /// <param name="targetStars">Negative for no more than there are.</param>
    /// <param name="minSongs">Negative for no more than there are.</param>
    IEnumerator SkipTutorialCoroutine(bool unlockSongs, int targetStars, int minSongs);
    IEnumerator SkipTutorialThenMainMenuCoroutine(bool unlockSongs, int targetStars, int minSongs);
    IEnumerator NearEndOfCampaignCoroutine(int songsLeftFromEnd);
    /// <summary>Until everything that was done is stored, and known to a server.</summary>
    IEnumerator FlushAuditsAndRpcs();
    void GiveCurrencyForCampaignBox(int amount);
    /// <param name="exclusions">So many stay locked.</param>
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
