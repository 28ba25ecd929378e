namespace Kestrine.Online;

/// <summary>The result of a web request. Without an answer, the status is 0, and the error says why.</summary>
/// <param name="Body">Empty if it was written to a stream.</param>
public readonly record struct WebAnswer(int Status, byte[] Body, string Error)
{
    public bool IsOk => Error.Length == 0 && Status is >= 200 and < 300;
}

/// <summary>
/// Sends all web requests. Failures are returned as errors, and never thrown; only a cancellation by the caller throws. Addresses may come
/// from outside, so only http and https are allowed. An answer that is too long counts as an error.
/// </summary>
public static class Web
{
    const int MostRedirects = 10;
    /// <summary>If a server sends nothing for this long, it counts as gone.</summary>
    static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(20);
    static readonly HttpClient Client = new(new SocketsHttpHandler { ConnectTimeout = LongestSilence, AllowAutoRedirect = false })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    public static bool IsAddress(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "http" or "https";

    /// <summary>Whether the connection to this address is secure: by https, or within this machine.</summary>
    public static bool IsPrivateAddress(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address)
        && (address.Scheme == "https" || address.Scheme == "http" && address.IsLoopback);

    /// <summary>Sends a request, if <see cref="IsPrivateAddress"/> accepts the address. The answer may have 1 MB at most.</summary>
    /// <param name="authorization">The value of the Authorization header.</param>
    public static Task<WebAnswer> Send(HttpMethod method, string url, TimeSpan timeout, byte[]? body = null, string? contentType = null,
        string? authorization = null, params (string Name, string Value)[] headers)
    {
        if (!IsPrivateAddress(url)) return Task.FromResult(new WebAnswer(0, [], "Not a private address in the web"));
        HttpRequestMessage request = new(method, url) { Content = method == HttpMethod.Get ? null : new ByteArrayContent(body ?? []) };
        if (contentType != null) request.Content!.Headers.ContentType = new(contentType);
        if (authorization != null) request.Headers.TryAddWithoutValidation("Authorization", authorization);
        foreach (var (name, value) in headers) request.Headers.TryAddWithoutValidation(name, value);
        return Background.Track(Task.Run(() => Fetch(request, timeout, 1 << 20, null, null, default)));
    }

    /// <param name="timeout">The time limit for the whole download.</param>
    /// <param name="maxLength">A longer body is an error.</param>
    /// <param name="into">
    /// The stream to which the body is written, instead of keeping it in memory. After an error, the stream may contain a part of it.
    /// </param>
    /// <param name="progress">
    /// Called on any thread with the number of bytes received, and the total (-1 if the server doesn't tell it).
    /// </param>
    /// <param name="fresh">Whether the answer mustn't come from a cache.</param>
    public static Task<WebAnswer> Get(
        string url, TimeSpan timeout, long maxLength = 32 << 20, Stream? into = null, Action<long, long>? progress = null,
        bool fresh = false, CancellationToken token = default)
    {
        if (!IsAddress(url)) return Task.FromResult(new WebAnswer(0, [], "Not an address in the web"));
        var request = new HttpRequestMessage(HttpMethod.Get, url);
        if (fresh)
        {
            request.Headers.TryAddWithoutValidation("Cache-Control", "max-age=0, no-cache, no-store");
            request.Headers.TryAddWithoutValidation("Pragma", "no-cache");
        }
        return Background.Track(Task.Run(() => Fetch(request, timeout, maxLength, into, progress, token), token));
    }

    static async Task<WebAnswer> Fetch(
        HttpRequestMessage request, TimeSpan timeout, long maxLength, Stream? into, Action<long, long>? progress, CancellationToken token)
    {
        using var end = CancellationTokenSource.CreateLinkedTokenSource(token);
        using var silence = CancellationTokenSource.CreateLinkedTokenSource(end.Token);
        var status = 0;
        try
        {
            end.CancelAfter(timeout);
            silence.CancelAfter(LongestSilence);
            using var response = await Follow(request, silence.Token);
            status = (int)response.StatusCode;
            var expected = response.Content.Headers.ContentLength ?? -1;
            if (expected > maxLength) return new(status, [], TooLong());
            await using var body = await response.Content.ReadAsStreamAsync(silence.Token);
            // An error page mustn't end up in the download.
            var target = into is null || !response.IsSuccessStatusCode ? new MemoryStream() : into;
            var buffer = new byte[1 << 16];
            long arrived = 0;
            for (int count; (count = await body.ReadAsync(buffer, silence.Token)) > 0; silence.CancelAfter(LongestSilence))
            {
                arrived += count;
                if (arrived > maxLength) return new(status, [], TooLong());
                await target.WriteAsync(buffer.AsMemory(0, count), silence.Token);
                progress?.Invoke(arrived, expected);
            }
            return new(status, target == into ? [] : ((MemoryStream)target).ToArray(), "");
        }
        catch (OperationCanceledException) when (!token.IsCancellationRequested)
        {
            return new(status, [], "Timed out");
        }
        // Callers don't expect exceptions, whatever the server answers.
        catch (Exception e) when (e is not OperationCanceledException)
        {
            return new(status, [], e.Message);
        }
        finally
        {
            request.Dispose();
        }

        string TooLong() => $"Longer than {maxLength} bytes";
    }

    /// <summary>
    /// Sends the request and follows redirects. Returns the first answer that isn't a redirect, or whose target isn't allowed.
    /// </summary>
    static async Task<HttpResponseMessage> Follow(HttpRequestMessage request, CancellationToken token)
    {
        for (var left = MostRedirects; ; left--)
        {
            var response = await Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, token);
            if (left == 0 || (int)response.StatusCode is not (301 or 302 or 303 or 307 or 308)
                || FindTarget(request.RequestUri!, response) is not { } target) return response;
            // Except after 307 and 308, the request becomes a GET without a body.
            var isSame = (int)response.StatusCode is 307 or 308 || request.Method == HttpMethod.Get;
            response.Dispose();
            HttpRequestMessage next = new(isSame ? request.Method : HttpMethod.Get, target);
            if (isSame) next.Content = request.Content;
            foreach (var (name, values) in request.Headers.NonValidated)
                if (!name.Equals("Authorization", StringComparison.OrdinalIgnoreCase)) next.Headers.TryAddWithoutValidation(name, values);
            request = next;
        }
    }

    /// <summary>
    /// Returns the target of a redirect, or null if it isn't allowed: it must be a web address, and never lead from https to http. The
    /// header is read as text, since parsing some addresses throws.
    /// </summary>
    static Uri? FindTarget(Uri from, HttpResponseMessage response)
    {
        if (!response.Headers.NonValidated.TryGetValues("Location", out var values) || values.FirstOrDefault() is not { } text) return null;
        // A path is relative to the server, not a file on this machine.
        if (!Uri.TryCreate(text, text.StartsWith('/') ? UriKind.Relative : UriKind.RelativeOrAbsolute, out var place)
            || !Uri.TryCreate(from, place, out var target)) return null;
        return target.Scheme == "https" || target.Scheme == "http" && from.Scheme == "http" ? target : null;
    }
}
