const SHORTEST_REMAINING_LIFE_MS = 120_000

/** Hands out the shared-access token, a query that begins with "?". */
export class SasStore {
  readonly #sasToken: string
  readonly #sasCache = new Map<string, string>()

  constructor(sasToken: string) {
    this.#sasToken = sasToken
  }

  async getValidSASForBlob(blobUrl: string): Promise<string> {
    const cached = this.#sasCache.get(blobUrl)
    if (cached && this.isSasStillValidInNext2Mins(cached)) return cached
    const token = this.getNewSasForBlob(blobUrl)
    this.#sasCache.set(blobUrl, token)
    return token
  }

  isSasStillValidInNext2Mins(token: string): boolean {
    const expiry = Date.parse(new URLSearchParams(token).get('se') ?? '')
    return expiry - Date.now() >= SHORTEST_REMAINING_LIFE_MS
  }

  /** No service issues tokens: the configured one serves every blob, even once it has expired. */
  getNewSasForBlob(_blobUrl: string): string {
    return this.#sasToken
  }
}

/** The first step of every request to the blob store: it puts the token on the address. */
export class SasPolicy<Request extends { url: string }, Answer> {
  readonly #store: SasStore
  readonly #next: (request: Request) => Promise<Answer>

  constructor(store: SasStore, next: (request: Request) => Promise<Answer>) {
    this.#store = store
    this.#next = next
  }

  async sendRequest(request: Request): Promise<Answer> {
    const url = new URL(request.url)
    const token = await this.#store.getValidSASForBlob(url.origin + url.pathname)
    for (const [name, value] of new URLSearchParams(token)) url.searchParams.set(name, value)
    try {
      return await this.#next({ ...request, url: url.href })
    } catch (error) {
      // A failure may quote the address, and is logged and shown. So it gets no `cause` either.
      const message = error instanceof Error ? error.message : String(error)
      throw new Error(url.search ? message.replaceAll(url.search, '') : message)
    }
  }
}
