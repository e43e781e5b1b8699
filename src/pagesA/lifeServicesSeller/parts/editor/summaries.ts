/** A service's lists in a row of a form. */
import type { MerchantService } from '@/api/storeGoods'
import { toDetailTexts } from '@/components/localConsole/shelf/detailText'
import { isSameId } from '@/core/request'

const endEach = (texts: readonly string[]) => texts.map((text) => `${text};`).join('')

export const summariseRows = (rows: Parameters<typeof toDetailTexts>[0]) => endEach(toDetailTexts(rows))

/** `promised`: ids joined with ",". */
export const summarisePromises = (promised: string | null | undefined, services: readonly MerchantService[] = []) =>
  endEach((promised ?? '').split(',').flatMap((id) => services.find((service) => isSameId(service.id, id))?.serveName ?? []))
