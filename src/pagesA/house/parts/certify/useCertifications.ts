import { computed, ref } from 'vue'
import type { HouseCertification } from '@/api/houseAccount'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf } from '@/core/request'
import { certificationKinds, certificationStatus, type CertificationKind } from './kinds'

/** The user's certifications, in the order of `certificationKinds`. */
export function useCertifications() {
  const records = ref<HouseCertification<unknown>[]>(certificationKinds.map(() => ({})))
  const statusOf = (kind: CertificationKind) => records.value[certificationKinds.indexOf(kind)]!.status

  const areKnown = computed(() => records.value.every(({ status }) => status))
  /** Loads the certifications whose status is unknown or was still in review. */
  const { state, load } = useRetriedLoad(async () => {
    const isOpen = (kind: CertificationKind) => !statusOf(kind) || statusOf(kind) === certificationStatus.inReview
    await Promise.all(
      certificationKinds.filter(isOpen).map(async (kind) => {
        const record = await dataOf<HouseCertification<unknown>>(kind.getCertification())
        // Users who have never applied may have no record, or one without a status.
        if (record !== undefined)
          records.value[certificationKinds.indexOf(kind)] = {
            ...record,
            status: (Number(record?.status) || 1) as HouseCertification<unknown>['status'],
          }
      }),
    )
    return areKnown.value
  })
  void load()

  return {
    records,
    state,
    load,
    areKnown,
    passed: computed(() => certificationKinds.filter((kind) => statusOf(kind) === certificationStatus.passed)),
  }
}
