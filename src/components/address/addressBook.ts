import { listUserAddresses } from '@/api/addresses'
import { usePagedList } from '@/core/pagedList'
import { needList } from '@/core/request'
import { getToken } from '@/core/tokens'
import { readAddress } from './region'

/** The user's delivery addresses, all on one page; empty when nobody is signed in. */
export const useAddressBook = () =>
  usePagedList(
    async () => {
      const rows = getToken() ? await needList(listUserAddresses()) : []
      return { rows: rows.map(readAddress) }
    },
    { size: Infinity, id: ({ id }) => id },
  )
