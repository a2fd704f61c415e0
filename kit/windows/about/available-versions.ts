/*
 * Fetches the package list and the package settings side by side and reduces them to one
 * `AvailableVersions`. A failed request is logged and yields an empty object, so callers see no
 * versions instead of a rejection.
 */
import { consoleError } from '#kit/core/console.ts'
import { getORLI } from '#kit/services/host/host-desktop.ts'
import { requestWebAPI } from '#kit/services/host/web-api.ts'

/** The newest versions that there are to install */
export interface AvailableVersions {
  readonly newVersion?: string
  readonly betaVersion?: string
}

interface PackageList {
  readonly packages?: readonly { readonly version?: string }[]
  readonly beta_packages?: readonly { readonly version?: string }[]
}

interface PackageSettings {
  readonly config?: { readonly blBetaChannel?: boolean }
}

/** Asks the host for the newest versions of an application; none where it can't tell. */
export async function fetchAvailableVersions(appId = ''): Promise<AvailableVersions> {
  const packageId = getORLI()?.KDX?.Packages?.getPkgId?.(appId)
  try {
    // Both answers are needed: if either request fails, the other's answer is dropped too.
    const [list, settings] = (await Promise.all([
      requestWebAPI({
        api: 'ORLI.Core.Package.Server',
        method: 'list',
        version: 2,
        params: { filter_ids: [packageId] },
      }),
      requestWebAPI({ api: 'ORLI.Core.Package.Info', method: 'get', version: 1 }),
    ])) as [PackageList, PackageSettings]
    // With the beta channel off this is false or undefined, and the `||` in the next line brings
    // such values down to undefined.
    const betaVersion = settings.config?.blBetaChannel && list.beta_packages?.[0]?.version
    return { newVersion: list.packages?.[0]?.version, betaVersion: betaVersion || undefined }
  } catch (error) {
    consoleError('the newest version could not be asked for', undefined, error)
    return {}
  }
}
