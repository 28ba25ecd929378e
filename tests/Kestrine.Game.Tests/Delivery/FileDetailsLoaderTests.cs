/*
 * Tests the retry, checksum and listener logic of the file loader without a network. TextLoader
 * supplies the single attempts from prepared answers, and AtOnce runs the coroutines
 * synchronously, so everything is finished when StartLoad returns. Files are kept in a temporary
 * folder that Dispose deletes.
 */
using System.Collections;
using System.Text;
using Kestrine.Game.Delivery;
using Quillon.Base.Storage;
using Quillon.Hosting.Routines;
using Vantor;

namespace Kestrine.Game.Tests.Delivery;

public sealed class FileDetailsLoaderTests : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("kestrine-files-");
    readonly FileStorage storage;

    public FileDetailsLoaderTests() => storage = new(folder.FullName);

    public void Dispose() => folder.Delete(recursive: true);

    /// <summary>Runs each coroutine to its end at once.</summary>
    sealed class AtOnce : ICoroutineRunner
    {
        public Routine? StartCoroutine(IEnumerator routine)
        {
            // Nested coroutines run to their end before the outer one continues. Other yielded
            // values, such as null, cause no wait.
            while (routine.MoveNext())
                if (routine.Current is IEnumerator inner) StartCoroutine(inner);
            return null;
        }

        public void StopCoroutine(Routine? routine) { }
        public void StopAllCoroutines() { }
    }

    /// <summary>A loader whose requests return these texts, one after another. Null stands for a failed connection.</summary>
    sealed class TextLoader(FileDetails? details, IFileStorage storage, params string?[] answers)
        : FileDetailsLoader<string, FileDetailsSetup>(details, new(), storage, new AtOnce())
    {
        string? text;

        /// <summary>
        /// Also the index of the next answer. It counts attempts that read a stored copy, so those
        /// use up an answer as well.
        /// </summary>
        public int Attempts { get; private set; }
        public override string? GetLoadedObject() => text;

        protected override IEnumerator DoSingleLoadAttempt(FileDetails fileDetails, Action<LoadAttemptResult> onComplete)
        {
            yield return null;
            // A stored copy is preferred to the answers. After a checksum error the next attempt
            // reaches the answers only if the copy is gone by then.
            var isKept = IsFileAlreadyDownloaded();
            var bytes = isKept ? File.ReadAllBytes(GetFullDownloadedFilename())
                : answers[Attempts] is { } answer ? Encoding.UTF8.GetBytes(answer) : null;
            Attempts++;
            if (bytes == null) onComplete(LoadAttemptResult.LoadError);
            else if (!CheckCRC(bytes, fileDetails)) onComplete(LoadAttemptResult.CRCError);
            else
            {
                // Set only after the checksum matches, so the loaded object stays null after any
                // failure.
                text = Encoding.UTF8.GetString(bytes);
                if (!isKept) Storage.Store(bytes, fileDetails.id);
                onComplete(LoadAttemptResult.Success);
            }
        }
    }

    /// <summary>A file whose checksum is that of "123456789".</summary>
    static FileDetails Numbers => new() { id = "numbers", url = "https://example.org/numbers", crc = 0xcbf43926 };

    [Fact]
    public void A_listener_is_not_called_after_an_earlier_listener_has_removed_it()
    {
        using TextLoader loader = new(Numbers, storage, "123456789");
        var isTold = false;
        Action<FileDetailsLoader<string, FileDetailsSetup>> second = _ => isTold = true;
        // The first listener removes the second while the loader is calling them, so looping over
        // a copy of the list without checking again would fail.
        loader.AddOnLoadCompleteListener(_ => loader.RemoveOnLoadCompleteListener(second));
        loader.AddOnLoadCompleteListener(second);
        loader.StartLoad();
        Assert.False(isTold);
    }

    /// <summary>
    /// In the first row the connection fails, then "1234" fails the checksum, and the third answer
    /// is accepted. In the last row all three attempts fail, which ends in the error state with
    /// nothing loaded.
    /// </summary>
    [Theory]
    [InlineData(new[] { null, "1234", "123456789" }, "123456789", 3)]
    [InlineData(new[] { "123456789" }, "123456789", 1)]
    [InlineData(new[] { null, null, "1234" }, null, 3)]
    public void A_file_is_requested_up_to_three_times_until_it_is_complete(string?[] answers, string? loaded, int attempts)
    {
        using TextLoader loader = new(Numbers, storage, answers);
        var told = 0;
        loader.AddOnLoadCompleteListener(_ => told++);
        loader.StartLoad();
        // Listeners are told once about the final outcome, not about each failed attempt.
        Assert.Equal((loaded, attempts, 1, loaded == null), (loader.GetLoadedObject(), loader.Attempts, told, loader.IsErrorState));
        // A listener added after the end is called at once, also if the load has failed.
        loader.AddOnLoadCompleteListener(_ => told++);
        Assert.Equal(2, told);
    }

    [Fact]
    public void A_damaged_copy_is_downloaded_again()
    {
        // The copy has the right length and one wrong character, so only the checksum reveals the
        // damage. Reading it uses up the first answer, the null below.
        storage.Store("12345678?"u8.ToArray(), "numbers");
        using TextLoader loader = new(Numbers, storage, null, "123456789");
        loader.StartLoad();
        Assert.Equal("123456789", loader.GetLoadedObject());
        // The good download must replace the damaged copy on disk.
        Assert.Equal("123456789", File.ReadAllText(storage.GetFilepath("numbers")));
    }

    [Theory]
    [InlineData("numbers", "")]
    [InlineData("", "https://example.org/numbers")]
    public void A_file_without_an_id_or_address_is_not_requested(string id, string url)
    {
        using TextLoader loader = new(new() { id = id, url = url }, storage);
        loader.StartLoad();
        // Starting goes straight to the error state. The loader has no answers, so even one
        // attempt would fail with an index out of range.
        Assert.Equal((false, true, 0), (loader.CanStartLoad(), loader.IsErrorState, loader.Attempts));
    }
}
