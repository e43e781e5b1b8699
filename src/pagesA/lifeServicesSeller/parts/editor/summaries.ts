/** Each function sums up a list of the service as the text of one form row. */
import type { MerchantService } from '@/api/storeGoods'
import { toDetailTexts } from '@/components/localConsole/shelf/detailText'
import { isSameId } from '@/core/request'

const joinWithSemicolons = (texts: readonly string[]) => texts.map((text) => `${text};`).join('')

export const summariseRows = (rows: Parameters<typeof toDetailTexts>[0]) => joinWithSemicolons(toDetailTexts(rows))

/** `promised`: ids joined with ",". */
export const summarisePromises = (promised: string | null | undefined, services: readonly MerchantService[] = []) =>
  joinWithSemicolons((promised ?? '').split(',').flatMap((id) => services.find((service) => isSameId(service.id, id))?.serveName ?? []))
