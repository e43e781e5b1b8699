import { computed, ref } from 'vue'
import type { HouseCertification } from '@/api/houseAccount'
import { useBusy } from '@/core/busy'
import { dataOf } from '@/core/request'
import { useRetry } from '@/kit/page'
import { certificationKinds, certificationStatus, type CertificationKind } from './kinds'

/** How the user's certifications stand, in the order of their kinds. */
export function useCertifications() {
  const records = ref<HouseCertification<unknown>[]>(certificationKinds.map(() => ({})))
  const statusOf = (kind: CertificationKind) => records.value[certificationKinds.indexOf(kind)]!.status

  /** Asks for those that are not known yet, and for those on which the operator may have decided since. */
  const [load] = useBusy(async () => {
    const isOpen = (kind: CertificationKind) => !statusOf(kind) || statusOf(kind) === certificationStatus.inReview
    await Promise.all(
      certificationKinds.filter(isOpen).map(async (kind) => {
        const record = await dataOf<HouseCertification<unknown>>(kind.ask())
        if (record) records.value[certificationKinds.indexOf(kind)] = record
      }),
    )
  })
  void load()
  const areKnown = computed(() => records.value.every(({ status }) => status))
  useRetry(() => !areKnown.value && load())

  return {
    records,
    load,
    areKnown,
    passed: computed(() => certificationKinds.filter((kind) => statusOf(kind) === certificationStatus.passed)),
  }
}
