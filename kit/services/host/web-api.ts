import { getORLI, type WebApiRequest } from './host-desktop.ts'

/** A request that the host refused. Its texts are the host's, found by `code`. */
export class WebApiError extends Error {
  override readonly name = 'WebApiError'

  constructor(
    readonly code: string | number | undefined,
    options?: ErrorOptions,
  ) {
    super(`The host desktop refused the request (code ${code ?? 'unknown'}).`, options)
  }
}

/** Asks the host desktop's server. Fails with a `WebApiError`, also where there is no host. */
export async function requestWebAPI(request: WebApiRequest): Promise<unknown> {
  const api = getORLI()?.API
  if (typeof api?.RequestPromise !== 'function') throw new WebApiError(undefined)
  try {
    return await api.RequestPromise(request)
  } catch (error) {
    throw new WebApiError(codeOf(error), { cause: error })
  }
}

function codeOf(error: unknown): string | number | undefined {
  if (typeof error !== 'object' || error === null || !('code' in error)) return undefined
  const { code } = error
  return typeof code === 'string' || typeof code === 'number' ? code : undefined
}
