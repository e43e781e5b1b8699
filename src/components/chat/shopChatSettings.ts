/** How shops of the mall, takeout and life services chat with their customers, and where they differ. */
import type { ChatMessage } from '@/api/messages'
import * as life from '@/api/lifeStoreMessages'
import * as mall from '@/api/storeMessages'
import * as takeout from '@/api/takeoutSellerMessages'
import type { Customer, CustomerInfo, StoreConversationRow } from '@/api/storeMessages'
import type { Paging } from '@/api/values'
import { needLifeStore, findTakeoutStore, currentShops } from '@/components/ownShops/ownStore'
import { findStoreInfo, currentStores } from '@/components/ownShops/storeInfo'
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
  /** Absent where each conversation has to be marked separately. */
  markAllRead?: () => Promise<ApiResponse>
}

export interface ShopChatSettings {
  senderType: 2 | 5 | 6
  chatPage: string
  api: ShopChatApi
  /** The shop's picture, once the shop is known. */
  getPicture: () => string | undefined
  /** Loads the shop if it is not known, as after a reload. */
  needShop: () => Promise<unknown>
  /** Updates the unread count on the console's tab bar. */
  showUnread?: (count: number) => void
  /** Marks a conversation as read before opening it. If that fails, it does not open. */
  marksReadFirst?: boolean
  /** For shops whose frames name the shop as the sender, instead of the user. */
  toFrame?: (customer: { id: string }) => ChatSide['toFrame']
}

export type ShopRole = Exclude<SocketRole, ''>

export const shopChatSettings: Record<ShopRole, ShopChatSettings> = {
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
    getPicture: () => currentStores.mall.storeBannerId,
    needShop: findStoreInfo,
    showUnread: (count) => globalStore.shop.setUnReadMsg(count),
    toFrame:
      ({ id }) =>
      (contentType, content) => ({
        senderType: '2',
        receiverType: '1',
        receiver: id,
        sender: currentStores.mall.id,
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
    getPicture: () => currentShops.takeout?.logoPic,
    needShop: findTakeoutStore,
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
    getPicture: () => currentShops.lifeServices?.businessPic ?? undefined,
    needShop: needLifeStore,
    showUnread: (count) => globalStore.lifeServicesSeller.setUnReadMsg(count),
    marksReadFirst: true,
  },
}
