const partsOf = (version: string) => version.split('.').map(part => parseInt(part) || 0)

/** Android compares part by part; iOS holds the edition's digits against its build number. */
export function isNewer(edition: string, installed: { platform: string; version: string; build: number }) {
  if (installed.platform === 'ios') return Number(edition.replaceAll('.', '')) > installed.build
  const ours = partsOf(installed.version)
  const lead = partsOf(edition).map((part, index) => part - (ours[index] ?? 0))
  return (lead.find(Boolean) ?? 0) > 0
}
