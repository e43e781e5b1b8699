/** Where the shops of the mall, the takeout and the life services answer their customers, and how they differ. */
import type { ChatMessage } from '@/api/messages'
import * as life from '@/api/lifeStoreMessages'
import * as mall from '@/api/storeMessages'
import * as takeout from '@/api/takeoutSellerMessages'
import type { Customer, CustomerInfo, StoreConversationRow } from '@/api/storeMessages'
import type { Paging } from '@/api/values'
import { needLifeStore, needTakeoutStore, openShops } from '@/components/ownShops/ownStore'
import { needStoreInfo, openStores } from '@/components/ownShops/storeInfo'
import type { SocketRole } from '@/core/messageSocket'
import type { ApiResponse, ApiRows } from '@/core/reply'
import type { RequestOptions } from '@/core/request'
import { globalStore } from '@/core/store'
import type { ChatSide } from './chatSides'

interface ShopChatApi {
  listContacts: () => Promise<ApiRows<StoreConversationRow>>
  getLatest: (customer: Customer) => Promise<ApiResponse<ChatMessage | null>>
  getCustomer: (customer: Customer) => Promise<ApiResponse<CustomerInfo>>
  countUnread: () => Promise<ApiResponse<number>>
  listMessages: (conversation: Customer & Paging, options: RequestOptions) => Promise<ApiRows<ChatMessage>>
  markRead: (customer: Customer) => Promise<ApiResponse>
  /** Absent where conversations are marked one after another. */
  markAllRead?: () => Promise<ApiResponse>
}

export interface ShopDesk {
  senderType: 2 | 5 | 6
  chatPage: string
  api: ShopChatApi
  /** The shop's picture, once the shop is known. */
  readPicture: () => string | undefined
  /** After a reload it is not known any more. */
  needShop: () => Promise<unknown>
  /** Keeps the count on the console's bottom bar in step. */
  showUnread?: (count: number) => void
  /** A conversation opens once it is marked read, and not when that fails. */
  marksReadFirst?: boolean
  /** Absent where the frame names the person who writes. */
  toFrame?: (customer: { id: string }) => ChatSide['toFrame']
}

export type ShopRole = Exclude<SocketRole, ''>

export const shopDesks: Record<ShopRole, ShopDesk> = {
  store: {
    senderType: 2,
    chatPage: '/pagesA/myStore/chat',
    api: {
      listContacts: mall.listStoreChatContacts,
      getLatest: mall.getStoreChatFirstMessage,
      getCustomer: mall.getStoreChatUserInfo,
      countUnread: mall.getStoreUnreadMessageSum,
      listMessages: mall.listStoreChatMessages,
      markRead: mall.markStoreMessagesRead,
    },
    readPicture: () => openStores.mall.storeBannerId,
    needShop: needStoreInfo,
    showUnread: (count) => globalStore.shop.setUnReadMsg(count),
    toFrame:
      ({ id }) =>
      (contentType, content) => ({
        senderType: '2',
        receiverType: '1',
        receiver: id,
        sender: openStores.mall.id,
        content,
        msgType: 1,
        contentType,
      }),
  },
  takeoutSeller: {
    senderType: 5,
    chatPage: '/pagesA/takeoutSeller/message/chatPage',
    api: {
      listContacts: takeout.listTakeoutSellerChatContacts,
      getLatest: takeout.getTakeoutSellerChatFirstMessage,
      getCustomer: takeout.getTakeoutSellerChatUser,
      countUnread: takeout.getTakeoutSellerUnreadMessageSum,
      listMessages: takeout.listTakeoutSellerChatMessages,
      markRead: takeout.markTakeoutSellerMessagesRead,
      markAllRead: takeout.markAllTakeoutSellerMessagesRead,
    },
    readPicture: () => openShops.takeout?.logoPic,
    needShop: needTakeoutStore,
    marksReadFirst: true,
  },
  lifeServicesSeller: {
    senderType: 6,
    chatPage: '/pagesA/lifeServicesSeller/message/chatPage',
    api: {
      listContacts: life.listLifeStoreChatContacts,
      getLatest: life.getLifeStoreChatFirstMessage,
      getCustomer: life.getLifeStoreChatUser,
      countUnread: life.getLifeStoreUnreadCount,
      listMessages: life.listLifeStoreChatMessages,
      markRead: life.markLifeStoreMessagesRead,
      markAllRead: life.markAllLifeStoreMessagesRead,
    },
    readPicture: () => openShops.lifeServices?.businessPic ?? undefined,
    needShop: needLifeStore,
    showUnread: (count) => globalStore.lifeServicesSeller.setUnReadMsg(count),
    marksReadFirst: true,
  },
}
